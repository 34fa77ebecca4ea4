/*
 * Loads the rules and texts of the game from files, holds everything that changes in one state
 * message and writes that back to a file. The rules come first, because a new world is built from
 * them. The look-up tables made while reading hold pointers into the rules, so these have to stay
 * as they are from then on. Steps that take an action back gather in _undo until EndAction runs or
 * drops them. Seasons aren't stored: they are worked out from the clock and the moment the world
 * began, so moving that moment moves them all.
 */
#include "standins/server/GameWorld.h"

#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/text_format.h>

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "runtime/Epoch.h"
#include "runtime/text/Base64.h"
#include "runtime/text/TextKey.h"
#include "services/player/DailyReset.h"
#include "standins/server/ContentFaults.h"
#include "standins/server/Identity.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

using namespace google::protobuf;
using namespace Inventory;

// Adds what the file says to the message.
bool ReadText(const std::filesystem::path& path, Message& message) {
    struct : io::ErrorCollector {
        void AddError(int line, io::ColumnNumber column, const std::string& text) override {
            // Protobuf counts lines and columns from 0, editors from 1.
            Engine::Log::Error(place + ":" + std::to_string(line + 1) + ":" + std::to_string(column + 1) +
                               ": " + text);
        }
        std::string place;
    } errors;
    errors.place = path.string();
    TextFormat::Parser parser;
    parser.RecordErrorsTo(&errors);
    const auto text = Engine::Files::Read(path);
    // Merging keeps what earlier files brought, so the rules can be spread over many files that
    // all add to the same lists. False when the file can't be read or parsed.
    return text && parser.MergeFromString(*text, &message);
}

// Every English text of the rules gets its key, unless the rules name one, and goes into the list.
void CollectTexts(Message& message, std::map<std::string, std::string>& texts) {
    const Reflection& fields = *message.GetReflection();
    const Descriptor& type = *message.GetDescriptor();
    std::vector<const FieldDescriptor*> set;
    // Gives only the fields that are set, so a text that is empty gets no key. A field is such a
    // text if the message has another of the same name with _loc_key at its end.
    fields.ListFields(message, &set);
    for (const FieldDescriptor* field : set) {
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
            if (!field->is_repeated()) CollectTexts(*fields.MutableMessage(&message, field), texts);
            for (int i = 0; field->is_repeated() && i < fields.FieldSize(message, field); ++i)
                CollectTexts(*fields.MutableRepeatedMessage(&message, field, i), texts);
        } else if (const FieldDescriptor* key = type.FindFieldByName(field->name() + "_loc_key")) {
            const std::string text = fields.GetString(message, field);
            if (fields.GetString(message, key).empty())
                fields.SetString(&message, key, Utils::GenerateTextKey(text));
            texts[fields.GetString(message, key)] = text;
        }
    }
}

// Everything that levels and the story bring has been taken long ago.
void FinishStory(Player& player) {
    for (const auto* letter : player.All<PrivateMessageProto>())
        player.Remove<PrivateMessageProto>(letter->uid());
    // Goes by the level that the player has now, so the experience has to be given before.
    auto& stats = player.Change<PlayerStatsProto>();
    for (int level = 2; level <= stats.level(); ++level) stats.add_redeemed_reward_levels(level);
    for (const Quest::QuestProto& quest : player.World.Rules().quest()) {
        // These quests aren't played to their end, so what that would bring is done by hand: the
        // status goes, a record of completion comes, and their unlocks are opened.
        if (quest.type() != "MAIN") continue;
        player.Remove<QuestStatusProto>(quest.id());
        player.Change<CompletedQuestProto>(quest.id()).set_last_completed_time(player.World.Seconds());
        player.Unlock(quest.client_ui_unlock_id());
    }
    player.Change<PersonalTotemProto>().set_totem_id("totem-" + player.Id);
}

}  // namespace

GameWorld::GameWorld(std::filesystem::path content, std::filesystem::path file, ServerClock clock)
    : _file(std::move(file)),
      _clock(std::move(clock)),
      _rules(std::make_unique<Content>()),
      _state(std::make_unique<World>()) {
    _ready = ReadRules(content);
    // The state is read even if the rules had errors, so that its own errors are logged too.
    // Either failure leaves _ready false, which keeps Save from writing over the file.
    if (std::filesystem::exists(_file))
        _ready = ReadText(_file, *_state) && _ready;
    else
        Begin();
}

// Some people are there before the first player, and the towns have their points.
void GameWorld::Begin() {
    // Has to come first, because SeasonAfter counts from it. The world thus begins in season-1, to
    // which the towns' points go.
    _state->set_started(Seconds());
    auto& scores = *(*_state->mutable_scores())[SeasonAfter().id()].mutable_faction_scores();
    for (const auto& site : _rules->site())
        for (const auto& [faction, points] :
             site.object().static_object().settlement_info().faction_vp_amounts())
            scores[FactionColor_Name(Faction::FactionColor(faction))] += points;
    for (const Person& person : _rules->person()) MoveIn(person);
}

// Makes an account from a person of the rules. Used for a new world and for those who join later,
// so it may rely only on accounts that are there already.
void GameWorld::MoveIn(const Person& person) {
    const std::string id = NewId();
    (*_state->mutable_accounts())[id] = person.account();
    if (!person.account().has_player()) return;  // plays only other games
    With(id, [&](Player& newcomer) {
        // Comes before the rest, so that the person's avatar, faction, experience and loot are
        // laid over whatever this sets up.
        newcomer.StartAnew();
        for (const auto& held : person.account().inventory())
            if (held.item().has_avatar()) newcomer.Change<AvatarProto>() = held.item().avatar();
        Core::ClientPlayerProto& record = newcomer.Edit(&Account::mutable_player);
        record.set_player_id(id);
        record.set_faction(person.account().player().faction());
        newcomer.GiveExperience(person.experience());
        for (const std::string& loot : person.loot()) newcomer.GiveLoot(loot);
        for (const std::string& step : person.completed_step())
            newcomer.Change<PlayerStatsProto>().add_completed_tutorial_steps(step);
        if (std::ranges::count(person.completed_step(), "INTRO_TUTORIAL_V2"))  // no other story is for them
            for (const auto* quest : newcomer.All<QuestStatusProto>())
                newcomer.Remove<QuestStatusProto>(quest->id());
        for (const Card::CardProto& card : _rules->card())
            if (person.knows_all_cards() && CanBeResearched(card))
                newcomer.Change<CatalogCardProto>(card.id()).set_unlocked(true);
        if (person.knows_all_cards()) newcomer.Change<PlayerStatsProto>().clear_unlockable_cards();
        if (person.knows_all_people()) FinishStory(newcomer);
        // Friends are found among the accounts made so far, so the order of the people in the
        // rules matters. This loop may change friendships but must not add accounts, as it is
        // walking through them.
        for (const auto& [other, account] : _state->accounts())
            if (person.knows_all_people() && (account.has_habits() || !account.has_player())) {
                Friendship& friendship = Edit(&World::mutable_friendships, id + "-" + other);
                friendship.add_players(id);
                friendship.add_players(other);
                friendship.set_accepted(true);
                friendship.set_since_ms(Now());
                // Trades and notes get one entry for each player, in the order of the players
                // above. The second note is therefore the other's, and it takes the games whose
                // invitation lists their nickname.
                friendship.add_trades();
                friendship.add_trades();
                friendship.add_notes();
                FriendNotes& theirs = *friendship.add_notes();
                for (const auto& invite : person.account().game_invites())
                    if (std::ranges::count(invite.friend_profile_names(), account.player().nickname()))
                        theirs.add_invited_games(invite.app_key());
            }
    });
    // Drops the steps gathered so far, so that an action refused later doesn't take the newcomer
    // away again.
    EndAction(false);
}

// Gives a name an account unless it has one. A person of the rules with that subject moves in as
// they are; for another name, the first person who knows everybody serves as the model. Without
// such a person nothing happens.
void GameWorld::WelcomeOldHand(const std::string& name) {
    Identity identity;
    identity.set_provider("google");
    identity.set_subject(name);
    identity.set_email(name + "@example.com");
    if (!FindAccount(*_state, identity).empty()) return;
    for (const Person& person : _rules->person())
        for (const Identity& known : person.account().identities())
            if (known.subject() == name) return MoveIn(person);  // after this world began
    const auto* model = FirstOrNull(_rules->person(), std::mem_fn(&Person::knows_all_people));
    if (!model) return;
    // A copy, so the rules keep their person. The model's identities have to go, or two accounts
    // would answer to them.
    Person person = *model;
    person.mutable_account()->mutable_player()->set_nickname(name);
    person.mutable_account()->clear_warnings();
    person.mutable_account()->clear_identities();
    *person.mutable_account()->add_identities() = identity;
    MoveIn(person);
}

GameWorld::~GameWorld() { Save(); }

bool GameWorld::ReadRules(const std::filesystem::path& content) {
    bool read = true;
    // With an error code, a folder that isn't there gives an empty loop instead of an exception.
    std::error_code missing;
    // ReadText stands before read, so the files after a bad one are still read and their errors
    // logged.
    for (const auto& file : std::filesystem::directory_iterator(content / "server", missing))
        read = ReadText(file.path(), *_rules) && read;
    if (missing) Engine::Log::Error((content / "server").string() + ": " + missing.message());
    // Before the translations, since each of them begins as a copy of the English list.
    CollectTexts(*_rules, _texts["English"]);
    for (const auto& file : std::filesystem::directory_iterator(content / "texts", missing))
        if (file.path().stem() != "English") Translate(file.path());
    for (auto& settings : *_rules->mutable_settings())
        if (settings.has_purchase_properties()) {
            // The files hold the layout as it is, and from here on it is Base64. This may run just
            // once for each entry, or it would be encoded twice.
            std::string& layout = *settings.mutable_purchase_properties()->mutable_store_layout();
            layout = Corvane::ToBase64(layout);
        }

    for (const auto& settings : _rules->settings()) {
        std::vector<const FieldDescriptor*> set;
        settings.GetReflection()->ListFields(settings, &set);
        // Plain fields such as template_id have no message type and are passed over. Of several
        // messages of one type, emplace keeps the first.
        for (const FieldDescriptor* field : set)
            if (field->message_type())
                _settings.emplace(field->message_type(),
                                  &settings.GetReflection()->GetMessage(settings, field));
    }

    std::vector<const FieldDescriptor*> lists;
    _rules->GetReflection()->ListFields(*_rules, &lists);
    for (const FieldDescriptor* list : lists) {
        // Each list whose entries have an id is taken in, so a new list needs no line here, as
        // long as its id is a string. The type is part of the key, so entries of different lists
        // may share an id.
        const Descriptor* type = list->message_type();
        const FieldDescriptor* id = type ? type->FindFieldByName("id") : nullptr;
        for (int i = 0; id && i < _rules->GetReflection()->FieldSize(*_rules, list); ++i) {
            const Message& rule = _rules->GetReflection()->GetRepeatedMessage(*_rules, list, i);
            _byId.emplace(std::pair(type, rule.GetReflection()->GetString(rule, id)), &rule);
        }
    }

    // A second round, in which the files' own keys win over the texts gathered from the rules. It
    // has to follow Translate, which replaces the whole list of its language.
    for (const auto& file : std::filesystem::directory_iterator(content / "texts", missing)) {
        const nlohmann::json texts = Engine::LoadJson(file.path());
        read = read && texts.is_object();
        for (const auto& [key, text] : texts.items())
            if (text.is_string()) _texts[file.path().stem()][key] = text;
    }
    for (const std::string& fault : FaultsOf(*_rules)) Engine::Log::Error("The game's content: " + fault);
    // Faults in the content are logged but don't count as a failure; rules without any settings
    // do.
    return read && _rules->settings_size();
}

const Message* GameWorld::FindRule(const Descriptor& type, std::string_view id) const {
    const auto found = _byId.find(std::pair(&type, std::string(id)));
    return found == _byId.end() ? nullptr : found->second;
}

// What nobody has translated stays English.
void GameWorld::Translate(const std::filesystem::path& file) {
    const nlohmann::json translations = Engine::LoadJson(file);
    const nlohmann::json lines = Engine::LoadJson(file.parent_path() / "English.json");
    std::map<std::string, std::string> keys;  // of lines that have one
    for (const auto& [key, line] : lines.items()) keys.emplace(line, key);
    auto& texts = _texts[file.stem()] = _texts["English"];
    // Looks for the English line itself first, then for the key that English.json has for it. If
    // that file calls "Hello" greeting, and the translation has "Hallo" under greeting but nothing
    // under "Hello", the text becomes "Hallo".
    for (auto& [key, text] : texts) text = translations.value(text, translations.value(keys[text], text));
}

const std::map<std::string, std::string>& GameWorld::Texts(const std::string& language) const {
    // The caller gets a reference, so the empty list for an unknown language has to outlive the
    // call.
    static const std::map<std::string, std::string> kNone;
    const auto found = _texts.find(language);
    return found == _texts.end() ? kNone : found->second;
}

const MapObject* GameWorld::Place(const std::string& id) const {
    const auto found = _state->map_objects().find(id);
    if (found == _state->map_objects().end()) return nullptr;
    // 0 means that the object stays. Otherwise it counts as missing from that second on, though
    // its entry is still in the state.
    const int64_t goneAt = found->second.gone_at();
    return goneAt && goneAt <= Seconds() ? nullptr : &found->second;
}

MapObject* GameWorld::EditPlace(const std::string& id) {
    if (!Place(id)) return nullptr;
    MapObject& object = Edit(&World::mutable_map_objects, id);
    object.set_changed(NextChange());
    return &object;
}

MapObject& GameWorld::Put(const std::string& id, const Coordinates::Point& place) {
    MapObject& object = Edit(&World::mutable_map_objects, id);
    // Only the change number, id and place are set; whatever else the entry held stays.
    object.set_changed(NextChange());
    object.mutable_object()->set_id(id);
    *object.mutable_place() = place;
    return object;
}

void GameWorld::EndAction(bool refused) {
    // Backwards, because later steps build on earlier ones. If a value went from 1 to 2 to 3,
    // putting back 2 and then 1 is right; the other way round would leave 2.
    for (auto step = _undo.rbegin(); refused && step != _undo.rend(); ++step) (*step)();
    _undo.clear();
}

int64_t GameWorld::NextChange() {
    // Rises with each call, even twice in a millisecond or when the clock goes back: with both the
    // time and the last change at 1000, the next is 1001.
    _state->set_last_change(std::max(Now(), _state->last_change() + 1));
    return _state->last_change();
}

std::string GameWorld::NewId() {
    // The counter is part of the state, so a saved world goes on counting after a restart. No undo
    // step is made here, so a refused action doesn't give its ids back.
    _state->set_last_id(_state->last_id() + 1);
    return std::to_string(_state->last_id());
}

int GameWorld::Draw(int count) {
    // The state of the generator is saved with the world, so its sequence goes on after a restart.
    // The upper bits are taken because the lowest bits of such a generator repeat soon. A count
    // below 1 draws 0.
    _state->set_chance(_state->chance() * 6364136223846793005 + 1442695040888963407);
    return int((_state->chance() >> 33) % std::max(1, count));
}

Leaderboard::FactionScoreProto GameWorld::ScoresOf(const std::string& season, Where where) const {
    auto scores = ValueOr(_state->scores(), season);
    const auto told = SeasonOf(season);
    const int64_t number = told.random_seed();
    // Whole hours of that season so far. The clamp gives 0 before its start and stops at its end,
    // so the points of a past season stay as they are.
    const int64_t hours =
        std::clamp<int64_t>(Seconds() - told.start_time(), 0, told.end_time() - told.start_time()) / 3600;
    for (const auto faction : {Faction::RED, Faction::BLUE, Faction::YELLOW}) {
        auto& score = (*scores.mutable_faction_scores())[FactionColor_Name(faction)];
        // Stands in for everyone outside this world: 12 to 18 points an hour, fixed by season and
        // faction, so each call agrees with the last. In season 3, the faction with number 1 gets
        // 12 + (15 + 4) % 7 = 17.
        if (where == Where::Everywhere) score += hours * (12 + (number * 5 + faction * 4) % 7);
    }
    return scores;
}

uint32_t GameWorld::PlaceOf(int faction, const std::string& season, Where where) const {
    const auto scores = ScoresOf(season, where).faction_scores();
    const auto scoreOf = [&](int of) {
        return ValueOr(scores, Faction::FactionColor_Name(Faction::FactionColor(of)));
    };
    uint32_t place = 1;
    // Equal scores go to the lower faction number, so no two share a place: 10, 10 and 5 give
    // places 1, 2 and 3.
    for (const int other : {Faction::RED, Faction::BLUE, Faction::YELLOW})
        place += scoreOf(other) > scoreOf(faction) || (scoreOf(other) == scoreOf(faction) && other < faction);
    return place;
}

// The argument counts from the present season: 0 is this one, -1 the one before. With seasons of
// 10 days and a break of 24 hours a turn is 11 days, so 25 days after the beginning it is season
// 3, which runs from day 22 to day 32. In the first season, -1 gives season-0, which ended before
// the world began.
Season::SeasonProto GameWorld::SeasonAfter(int seasons) const {
    const int64_t length = 86400 * std::max(1, Settings<Gmt::SeasonPropertiesProto>().default_season_days());
    const int64_t turn = length + 3600 * _rules->break_hours();
    // One season was over when the world began.
    const int64_t number = 1 + (Seconds() - _state->started()) / turn + seasons;
    Season::SeasonProto season;
    // When the rules run out of seasons, they start over from the first.
    if (_rules->season_size()) season = _rules->season(number % _rules->season_size());
    season.set_id("season-" + std::to_string(number));
    season.set_random_seed(number);
    season.set_start_time(_state->started() + (number - 1) * turn);
    season.set_end_time(season.start_time() + length);
    season.set_active(seasons == 0 && Seconds() < season.end_time());
    return season;
}

Season::SeasonProto GameWorld::SeasonOf(const std::string& id) const {
    // Reads from the first digit on; an id without digits gives 0. For season-3 while season 5 is
    // the present one, SeasonAfter is asked for -2.
    const int64_t number = std::atoll(id.c_str() + std::min(id.find_first_of("0123456789"), id.size()));
    return SeasonAfter(int(number - SeasonAfter().random_seed()));
}

bool GameWorld::IsSeasonRunning() const { return Seconds() < SeasonAfter().end_time(); }
// During the break the present season is itself the one that ended.
Season::SeasonProto GameWorld::EndedSeason() const { return SeasonAfter(IsSeasonRunning() ? -1 : 0); }

void GameWorld::EndSeasonIn(int64_t seconds) {
    const Season::SeasonProto season = SeasonAfter();
    const int64_t left = std::clamp<int64_t>(seconds, 1, season.end_time() - season.start_time());
    // Moves the beginning of the world, and every season with it. With 5000 seconds left and 60
    // wanted, it goes back by 4940. During a break it goes forward instead, and the season runs
    // again for that long.
    _state->set_started(_state->started() + left - (season.end_time() - Seconds()));
}

int64_t GameWorld::Today() const {
    using Utils::Epoch;
    const int hour = int(Settings<Gmt::PlayerPropertiesProto>().daily_stats_starting_hour());
    const DateTime next = NextDailyReset(Epoch::FromEpochTime(Seconds()), hour);
    // The day began one day before its next reset. This time is also the key of the daily stats,
    // so it has to be the same all day.
    return Epoch::ToEpochTime(next.ToUtc()) - Epoch::DAY;
}

void GameWorld::With(const std::string& account, const std::function<void(Player&)>& act) {
    if (!_state->accounts().contains(account)) return;
    // Lives for this one call, so act mustn't keep a reference to it.
    Player player(*this, account);
    act(player);
}

void GameWorld::Wake(const std::string& account, int seconds) {
    // Looked up before the mutable access below, which would create an account for an unknown id.
    const auto sleeper = _state->accounts().find(account);
    if (sleeper == _state->accounts().end() || !sleeper->second.has_habits()) return;
    Habits& habits = *(*_state->mutable_accounts())[account].mutable_habits();
    // Can only bring the next act forward: one that is due sooner stays.
    habits.set_next_act(std::min(habits.next_act(), Seconds() + seconds));
}

void GameWorld::Push(const std::string& account, int32_t method, const Message& message) {
    // A message for someone who isn't visiting is dropped, not kept for later.
    if (const auto visitor = Visitors.find(account); visitor != Visitors.end())
        visitor->second.client->Push(method, MessageBytes(message));
}

void GameWorld::Save() {
    // After a failed read the file stays untouched, so a half-read world doesn't replace it.
    if (!_ready || _file.empty()) return;
    std::string text;
    TextFormat::PrintToString(*_state, &text);
    // Writes only when something has changed since the last time. _saved moves on only after a
    // successful write, so a failed one is tried again at the next call.
    if (text != _saved && Engine::Files::Write(_file, text)) _saved = std::move(text);
}

}  // namespace Orvex::StandIns

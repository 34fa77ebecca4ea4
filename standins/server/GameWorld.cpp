#include "standins/server/GameWorld.h"

#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/text_format.h>

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "protocol/server/World.pb.h"
#include "runtime/text/Base64.h"
#include "runtime/text/TextKey.h"

namespace Orvex::StandIns {
namespace {

using namespace google::protobuf;

// Adds what the file says to the message.
bool ReadText(const std::filesystem::path& path, Message& message) {
    struct : io::ErrorCollector {
        void AddError(int line, io::ColumnNumber column, const std::string& text) override {
            Engine::Log::Error(place + ":" + std::to_string(line + 1) + ":" + std::to_string(column + 1) +
                               ": " + text);
        }
        std::string place;
    } errors;
    errors.place = path.string();
    TextFormat::Parser parser;
    parser.RecordErrorsTo(&errors);
    const auto text = Engine::Files::Read(path);
    return text && parser.MergeFromString(*text, &message);
}

// Every English text of the rules gets its key, unless the rules name one, and goes into the list.
void CollectTexts(Message& message, std::map<std::string, std::string>& texts) {
    const Reflection& fields = *message.GetReflection();
    const Descriptor& type = *message.GetDescriptor();
    std::vector<const FieldDescriptor*> set;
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

}  // namespace

GameWorld::GameWorld(std::filesystem::path content, std::filesystem::path file, ServerClock clock)
    : _file(std::move(file)),
      _clock(std::move(clock)),
      _rules(std::make_unique<Content>()),
      _state(std::make_unique<World>()) {
    _ready = ReadRules(content);
    if (std::filesystem::exists(_file))
        _ready = ReadText(_file, *_state) && _ready;
    else
        _state->set_started(Seconds());
}

GameWorld::~GameWorld() { Save(); }

bool GameWorld::ReadRules(const std::filesystem::path& content) {
    bool read = true;
    std::error_code missing;
    for (const auto& file : std::filesystem::directory_iterator(content / "server", missing))
        read = ReadText(file.path(), *_rules) && read;
    if (missing) Engine::Log::Error((content / "server").string() + ": " + missing.message());
    CollectTexts(*_rules, _texts["English"]);
    for (auto& settings : *_rules->mutable_settings())
        if (settings.has_purchase_properties()) {
            std::string& layout = *settings.mutable_purchase_properties()->mutable_store_layout();
            layout = Corvane::ToBase64(layout);
        }

    for (const auto& settings : _rules->settings()) {
        std::vector<const FieldDescriptor*> set;
        settings.GetReflection()->ListFields(settings, &set);
        for (const FieldDescriptor* field : set)
            if (field->message_type())
                _settings.emplace(field->message_type(),
                                  &settings.GetReflection()->GetMessage(settings, field));
    }

    for (const auto& file : std::filesystem::directory_iterator(content / "texts", missing)) {
        const nlohmann::json texts = Engine::LoadJson(file.path());
        read = read && texts.is_object();
        for (const auto& [key, text] : texts.items())
            if (text.is_string()) _texts[file.path().stem()][key] = text;
    }
    return read && _rules->settings_size();
}

const std::map<std::string, std::string>& GameWorld::Texts(const std::string& language) const {
    static const std::map<std::string, std::string> kNone;
    const auto found = _texts.find(language);
    return found == _texts.end() ? kNone : found->second;
}

int64_t GameWorld::NextChange() {
    _state->set_last_change(std::max(Now(), _state->last_change() + 1));
    return _state->last_change();
}

std::string GameWorld::NewId() {
    _state->set_last_id(_state->last_id() + 1);
    return std::to_string(_state->last_id());
}

Season::SeasonProto GameWorld::SeasonAfter(int seasons) const {
    const int64_t length = 86400 * std::max(1, Settings<Gmt::SeasonPropertiesProto>().default_season_days());
    // One season was over when the world began.
    const int64_t number = 1 + (Seconds() - _state->started()) / length + seasons;
    Season::SeasonProto season;
    if (_rules->season_size()) season = _rules->season(number % _rules->season_size());
    season.set_id("season-" + std::to_string(number));
    season.set_random_seed(number);
    season.set_start_time(_state->started() + (number - 1) * length);
    season.set_end_time(season.start_time() + length);
    season.set_active(seasons == 0);
    return season;
}

void GameWorld::Save() {
    if (!_ready || _file.empty()) return;
    std::string text;
    TextFormat::PrintToString(*_state, &text);
    if (text != _saved && Engine::Files::Write(_file, text)) _saved = std::move(text);
}

}  // namespace Orvex::StandIns

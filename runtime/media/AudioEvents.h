/*
 * Turns lists of names into compile-time string views, grouped in namespaces so that short words
 * such as road or none can't collide. Two macros write the constants, one for strings spelled like
 * their constant and one for those that differ. Both are undefined at the end, so includers don't
 * inherit them. Nothing here runs or holds state, and inline lets any number of sources include
 * the constants.
 */
#pragma once

#include <array>
#include <string_view>

// The names of the game's sounds, by area.
#define SOUND(name) inline constexpr std::string_view name = #name;
// For a string that differs from its constant: renaming the constant leaves the string alone,
// whereas renaming a SOUND entry changes both. Each macro brings its own semicolon, so entries
// need none.
#define SOUND_AS(constant, name) inline constexpr std::string_view constant = name;

// clang-format off
namespace Orvex::AudioEvents {

namespace General {
// One constant here departs from its string: gn_daily_recap_meter_fill_rtpc stands for
// "daily_recap_fill_value", without the prefix.
SOUND(gn_menu_select) SOUND(gn_menu_board_slide_in_out_short) SOUND(gn_menu_board_slide_in_out_medium)
SOUND(gn_menu_board_slide_in_out_long) SOUND(gn_resource_card_deal) SOUND(gn_scroll_award_first_scroll)
SOUND(gn_scroll_award_gather_loop) SOUND(gn_scroll_award_last_scroll) SOUND(gn_scroll_award_scroll_loop)
SOUND(gn_success_confetti) SOUND(gn_trumpet_success_start) SOUND(gn_trumpet_success_confetti)
SOUND(gn_dice_face_land_board) SOUND(gn_dice_impact_board) SOUND(gn_dice_settle_board)
SOUND(gn_carousel_card_zoom_in) SOUND(gn_carousel_card_zoom_out) SOUND(gn_inventory_store_purchase_sale)
SOUND(gn_daily_recap_score_loop) SOUND(gn_daily_recap_gold_meter_fill_loop)
SOUND(gn_daily_recap_gold_meter_coin_milestone) SOUND(gn_daily_recap_gold_meter_gold_award)
SOUND_AS(gn_daily_recap_meter_fill_rtpc, "daily_recap_fill_value") SOUND(gn_season_end_hammer_work)
SOUND(gn_season_end_hammer_strike) SOUND(gn_season_end_celebration_intro)
SOUND(gn_season_end_celebration_intro_banner) SOUND(gn_season_end_reward_banner_slide)
SOUND(gn_season_end_reward_counter)
}

namespace Inventory {
// inv_bc_building is a name of its own and also the beginning of three others, so names have to be
// compared whole.
SOUND(inv_bc_building_card_flip) SOUND(inv_bc_building) SOUND(inv_bc_building_card_place)
SOUND(inv_bc_building_card_slide) SOUND(inv_card_draw) SOUND(inv_research_card_reveal)
SOUND(inv_card_crafting_start) SOUND(inv_card_crafting_card_place)
}

namespace WorldMap {
// The prefix wm_ doesn't settle the namespace: Totems has names that begin with it too.
SOUND(wm_bush_of_giving_appearing) SOUND(wm_bush_of_giving_bird) SOUND(wm_bush_of_giving_interaction)
SOUND(wm_inventory_deposit) SOUND(wm_inventory_notification) SOUND(wm_poi_card_award)
SOUND(wm_poi_title_award) SOUND(wm_poi_whoosh_in) SOUND(wm_poi_whoosh_out) SOUND(wm_poi_wobble)
SOUND(wm_resource_discovered) SOUND(wm_road_award) SOUND(wm_intro_player_land)
SOUND(wm_speedy_cultivation_loop) SOUND(wm_speedy_cultivation_land)
}

namespace RewardsGather {
// These begin with gn_ as those in General do, but have to be qualified with RewardsGather.
SOUND(gn_reward_card) SOUND(gn_reward_coin) SOUND(gn_reward_explorer_point) SOUND(gn_reward_road)
SOUND(gn_reward_scroll) SOUND(gn_reward_tile)
}

namespace ParkWalk {
// A further sound is one more SOUND entry spelled exactly like its string. The same constant twice
// in one namespace does not compile.
SOUND(pw_hex_tile_flip) SOUND(pw_reward_tile_flip) SOUND(pw_tile_award)
}

namespace PlayerProfile {
// The _in and _out halves of a pair are separate constants; nothing here ties one to the other.
SOUND(pp_gender_carousel_roll) SOUND(pp_hair_select) SOUND(pp_magnifying_glass_in)
SOUND(pp_magnifying_glass_out) SOUND(pp_magnifying_glass_zoom_in) SOUND(pp_magnifying_glass_zoom_out)
SOUND(pp_player_customization_cork_pop) SOUND(pp_profile_achievement_preview)
SOUND(pp_profile_achievement_return) SOUND(pp_profile_conclaves_banner_in)
SOUND(pp_profile_conclaves_banner_out) SOUND(pp_profile_page_in) SOUND(pp_profile_page_out)
SOUND(pp_profile_social_banner_in) SOUND(pp_profile_social_banner_out)
}

namespace ResourceGather {
// Mind the capital in rg_resource_swipe_Scroll_award_gather: it is part of the string, and string
// comparison tells it from a small one.
SOUND(rg_resource_gather_swipe) SOUND(rg_resource_sign_land) SOUND(rg_resource_swipe_card_award)
SOUND(rg_resource_swipe_scroll_award) SOUND(rg_resource_swipe_Scroll_award_gather)
SOUND(rg_resource_swipe_tile_award) SOUND(rg_resource_trapdoor_open)
}

namespace ResourceGatherSwipeType {
// Plain words without a prefix. none is the text "none" and not an empty string, and grain and
// wheat are two different values.
SOUND(none) SOUND(brick) SOUND(grain) SOUND(lumber) SOUND(ore) SOUND(wheat) SOUND(wool) SOUND(coin)
}

namespace Settlement {
// Three strings differ from their constants: the ambience begins with settlement_, the award's
// anim_start has no _start in its string, and its anim_complete ends in _score. The spelling whosh
// belongs to the string as well, so changing it changes the name that is looked up.
SOUND_AS(st_ambience, "settlement_ambience") SOUND(st_victory_points_award_in)
SOUND(st_victory_points_award_out) SOUND(st_play_card_card_move) SOUND(st_play_card_progress_bar)
SOUND(st_play_card_settlement_sparks) SOUND(st_victory_points_card_anim_start)
SOUND_AS(st_victory_points_award_anim_start, "st_victory_points_award_anim")
SOUND_AS(st_victory_points_award_anim_complete, "st_victory_points_award_anim_score")
SOUND(st_monument_confetti) SOUND(st_building_card_zoom_in) SOUND(st_tile_zoom_in) SOUND(st_tile_zoom_out)
SOUND(st_settlement_activity_hammer) SOUND(st_grow_cards_contribution) SOUND(st_grow_progress_bar)
SOUND(st_grow_game_piece_award) SOUND(st_grow_item_placed) SOUND(st_grow_hex_falling)
SOUND(st_grow_completed) SOUND(st_robber_appear) SOUND(st_robber_slam) SOUND(st_robber_whosh_away)
}

namespace SettlementLevels {
// States counts from 0: "Level1" is States[0] and "Level5" is States[4], so a level counted from 1
// needs one taken off. A sixth string also needs the array's size raised, or it won't compile.
SOUND_AS(StateName, "SettlementLevel")
inline constexpr std::array<std::string_view, 5> States{"Level1", "Level2", "Level3", "Level4", "Level5"};
}

namespace BannerCrafting {
// The order within a group means nothing: these are separate constants, not places in an array.
SOUND(bc_banner_pole_erect) SOUND(bc_banner_pole_flag) SOUND(bc_banner_pole_pins)
SOUND(bc_banner_pole_paint) SOUND(bc_cards_collect_and_success) SOUND(bc_menu_slide_in)
SOUND(bc_settlement_discovered)
}

namespace HarvestDice {
SOUND(hd_board_to_settlement_transition) SOUND(hd_card_reward) SOUND(hd_chit_reveal) SOUND(hd_dice_land)
SOUND(hd_dice_shake_loop) SOUND(hd_menu_select) SOUND(hd_multiple_game_price_reward)
SOUND(hd_tile_land_top) SOUND(hd_tile_reveal_transition) SOUND(hd_tile_start_move)
}

namespace DiceMiniGame {
// A match on dm_ alone would take in the names of FabledHarvest too, which begin with dm_fh_.
SOUND(dm_board_bump) SOUND(dm_dice_hit) SOUND(dm_dice_land_water) SOUND(dm_dice_roll_board)
SOUND(dm_dice_throw) SOUND(dm_hex_tile_award) SOUND(dm_inventory_deposit)
SOUND(dm_play_next_pane_slide_out) SOUND(dm_robber_fall) SOUND(dm_robber_giggle) SOUND(dm_robber_hit_water)
SOUND(dm_robber_roll_loop) SOUND(dm_robber_slide_loop) SOUND(dm_summary_board_slide_in)
SOUND(dm_summary_board_slide_out) SOUND(dm_summary_game_pieces_award_slide_in)
SOUND(dm_summary_game_pieces_award_slide_out)
}

namespace FabledHarvest {
// Three constants differ from their strings: the hurry_up_loop is "dm_fh_clock_ticking", and the
// counter and the first dice leave out game_.
SOUND_AS(dm_fh_hurry_up_loop, "dm_fh_clock_ticking") SOUND_AS(dm_fh_game_counter, "dm_fh_counter")
SOUND(dm_fh_game_start) SOUND(dm_fh_game_end) SOUND(dm_fh_world_zoom_out)
SOUND(dm_fh_resource_count_update) SOUND_AS(dm_fh_game_show_first_dice, "dm_fh_show_first_dice")
}

namespace DiceHitType {
// Without a prefix these are best used qualified: a using directive would bring in names as common
// as dice and water.
SOUND(road) SOUND(dice) SOUND(water) SOUND(board) SOUND(house) SOUND(bush)
}

namespace Trading {
// The names for a trade that fails or succeeds are in Stingers.
SOUND(ts_card_deal)
}

namespace Stingers {
SOUND(stg_player_levelup) SOUND(stg_building_levelup) SOUND(stg_confetti) SOUND(stg_success_trumpets)
SOUND(stg_trade_fail) SOUND(stg_trade_success) SOUND(stg_season_end_banner)
SOUND(stg_fabled_harvest_success)
}

namespace Tutorial {
// The first constant ends its third word in a small a where the string has a capital, hence
// SOUND_AS.
SOUND_AS(sfx_intro_tutorial_tolka_baa, "sfx_intro_tutorial_tolkA_baa") SOUND(sfx_intro_tutorial_card_move)
SOUND(tut_scrolls_show)
}

namespace Totems {
// Two prefixes share this group, ui_ and wm_.
SOUND(ui_send_totem_button) SOUND(ui_totem_player_switch) SOUND(wm_totem_interact) SOUND(wm_totem_move)
SOUND(wm_totem_sit) SOUND(wm_totem_sleep)
}

namespace Totems::Type {
// Constants in capitals, strings in small letters: BEAR is "bear". Name is the text "totem".
SOUND_AS(Name, "totem") SOUND_AS(BEAR, "bear") SOUND_AS(EAGLE, "eagle") SOUND_AS(WOLF, "wolf")
}

namespace IntroTutorialVO {
// GroupName is also how each other string of the group begins. The numbers run from 1 to 31
// without leading zeros, but 14A and 14B lie between, so counting does not reach every entry.
SOUND_AS(GroupName, "IntroTutorial")
SOUND(IntroTutorial1) SOUND(IntroTutorial2) SOUND(IntroTutorial3) SOUND(IntroTutorial4)
SOUND(IntroTutorial5) SOUND(IntroTutorial6) SOUND(IntroTutorial7) SOUND(IntroTutorial8)
SOUND(IntroTutorial9) SOUND(IntroTutorial10) SOUND(IntroTutorial11) SOUND(IntroTutorial12)
SOUND(IntroTutorial13) SOUND(IntroTutorial14) SOUND(IntroTutorial14A) SOUND(IntroTutorial14B)
SOUND(IntroTutorial15) SOUND(IntroTutorial16) SOUND(IntroTutorial17) SOUND(IntroTutorial18)
SOUND(IntroTutorial19) SOUND(IntroTutorial20) SOUND(IntroTutorial21) SOUND(IntroTutorial22)
SOUND(IntroTutorial23) SOUND(IntroTutorial24) SOUND(IntroTutorial25) SOUND(IntroTutorial26)
SOUND(IntroTutorial27) SOUND(IntroTutorial28) SOUND(IntroTutorial29) SOUND(IntroTutorial30)
SOUND(IntroTutorial31) SOUND(IntroTutorialMiniResultGood) SOUND(IntroTutorialMiniResultMedium)
SOUND(IntroTutorialMiniResultBad) SOUND(IntroTutorialFactionRecBlue) SOUND(IntroTutorialFactionRecYellow)
SOUND(IntroTutorialFactionRecRed)
}
}  // namespace Orvex::AudioEvents
// clang-format on

#undef SOUND
#undef SOUND_AS

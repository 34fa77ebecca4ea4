/*
 * Turns two lists of platform operations into separate enum types, each with its own overload of
 * Name. The argument's type picks the overload, so a bare number must first be cast to the right
 * enum.
 */
#pragma once

#include "rpc/NamedEnum.h"

namespace Corvane::Platform::Protos {

// Each line but the last needs its backslash. A line comment inside the list would swallow the
// entries after it, because lines are joined before comments are removed.
#define ORVEX_GAME_POI_ACTIONS(X)                        \
    X(UNKNOWN_GAME_POI_ACTION, 0)                        \
    X(ADD_NEW_POI, 620000)                               \
    X(GET_AVAILABLE_SUBMISSIONS, 620001)                 \
    X(GET_SIGNED_URL_FOR_PHOTO_UPLOAD, 620002)           \
    X(GET_PLAYER_SUBMISSION_VALIDATION_SETTINGS, 620003) \
    X(SUBMIT_POI_IMAGE, 620100)                          \
    X(SUBMIT_POI_TEXT_METADATA_UPDATE, 620101)           \
    X(SUBMIT_POI_LOCATION_UPDATE, 620102)                \
    X(SUBMIT_POI_TAKEDOWN_REQUEST, 620103)               \
    X(SUBMIT_SPONSOR_POI_REPORT, 620104)                 \
    X(SUBMIT_SPONSOR_POI_LOCATION_UPDATE, 620105)        \
    X(ADD_NEW_ROUTE, 620200)                             \
    X(GENERATE_GMAP_SIGNED_URL, 620300)                  \
    X(GET_GMAP_SETTINGS, 620301)                         \
    X(SUBMIT_POI_AR_VIDEO_METADATA, 620400)              \
    X(GET_SKELDRAN_FILE_UPLOAD_URL, 620401)              \
    X(ASYNC_FILE_UPLOAD_COMPLETE, 620402)
// Name(GamePoiAction(620402)) gives ASYNC_FILE_UPLOAD_COMPLETE; 620004 has no entry and comes back
// as its digits.
ORVEX_NAMED_ENUM(GamePoiAction, ORVEX_GAME_POI_ACTIONS)
#undef ORVEX_GAME_POI_ACTIONS

#define ORVEX_GAME_SOCIAL_ACTIONS(X) \
    X(UNKNOWN_GAME_SOCIAL_ACTION, 0) \
    X(PROXY_SOCIAL_ACTION, 630000)   \
    X(PROXY_SOCIAL_SIDE_CHANNEL_ACTION, 630001)
ORVEX_NAMED_ENUM(GameSocialAction, ORVEX_GAME_SOCIAL_ACTIONS)
#undef ORVEX_GAME_SOCIAL_ACTIONS

}  // namespace Corvane::Platform::Protos

/*
 * Fixes the binary contract between the client and the plugin: the numbers of the shared enums,
 * the byte layout of the records and the order of the function table. The client passes an
 * N2NativeBindings to the plugin's one exported function and from then on works through its
 * entries, which return an ApiError and give their results through pointer arguments. The plugin
 * calls back through the function types declared here, with a handle or an event number beside the
 * record. The asserts catch a changed size or a moved offset, but not two swapped fields of the
 * same type, so an edit has to match the plugin's side.
 */
#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/text/EnumNames.h"

// The boundary to the platform plugin: its functions, and the records that cross it.
namespace Corvane::Platform::Mimeo {

// The underlying types are spelled out because these values cross the boundary in records and
// arguments, where their width must stay at 32 bits. Names without a number count upwards, so one
// inserted in the middle would renumber all that follow it.
NAMED_ENUM(ApiError, int32_t, Success, PluginNotReady, NotSupported, NotImplementedYet, InternalError,
           InvalidParameters)
NAMED_ENUM(PluginState, int32_t, Undefined, Init, Start, Stop, Pause, Resume, Active, Idle)
NAMED_ENUM(LogLevel, int32_t, Off, Fatal, Error, Warning, Info, Verbose)
NAMED_ENUM(ProviderStatus, uint32_t, Undefined, Stopped, Initialized, Running, Failed, PermissionDenied)
NAMED_ENUM(LocationType, uint32_t, Undefined, Measured, Computed, Interpolated)

struct Location {
    double LatitudeDeg, LongitudeDeg;
    double AltitudeM, AccuracyM;
    double TimestampS;
    Mimeo::ProviderStatus ProviderStatus;
    Mimeo::LocationType LocationType;
};
// Five doubles take 40 bytes and the two 32-bit enums the last 8, which makes 48 without padding.
static_assert(sizeof(Location) == 48 && offsetof(Location, ProviderStatus) == 40);

struct CompassHeading {
    double HeadingDeg, TimestampS;
};
static_assert(sizeof(CompassHeading) == 16);

struct ViewPoint {
    // Longitude comes first here, whereas Location begins with latitude. All four fields are
    // doubles, so values given in the wrong order would compile and pass the assert.
    double longitudeDeg, latitudeDeg;
    double mapAreaRadiusM, gameAreaRadiusM;
};
static_assert(sizeof(ViewPoint) == 32);

struct SessionOptionsData {
    // A whole 32-bit integer rather than a bool, whose size would not give the 4 bytes asserted
    // below.
    int32_t preventAccountCreation = 0;
};
static_assert(sizeof(SessionOptionsData) == 4);

NAMED_ENUM(NativeChannelAuthEvent, uint32_t, Undefined, AuthTokenRequestFailed, AuthTokenRequested,
           GotAuthToken, DeviceIncompatible, UserNotFound, AccessDenied, AccessSuspended, SessionTerminated,
           SessionFailed)

struct MarshallableChannelAuthEventParams {
    NativeChannelAuthEvent status_;
};
static_assert(sizeof(MarshallableChannelAuthEventParams) == 4);

// The numbers are written out because 2 has no name; plain counting would shift everything from
// BadResponse on. Not every value comes from the plugin: RpcManager itself sets DispatchError for
// a batch without an answer and BadResponse for a record that it cannot read.
NAMED_ENUM(RpcStatus, int32_t, Undefined = 0, Success = 1, BadResponse = 3, ActionError = 4,
           DispatchError = 5, ServerError = 6, AssignmentError = 7, ProtocolError = 8,
           AuthenticationError = 9, CancelledRequest = 10, UnknownError = 11, NoRetriesError = 12,
           UnauthorizedError = 13, ParsingError = 14, AccessDenied = 15, AccessSuspended = 16)

struct MarshallableByteArray {
    // The bytes belong to the caller of the receiver, so whoever needs them longer copies them, as
    // RpcManager does before it hands work to another thread.
    const void* array;
    int32_t size;
};
// An 8-byte pointer and a 4-byte size are padded to 16, which is also the step from one element to
// the next in an array of payloads. The asserts on records with pointers hold for 64-bit builds
// only.
static_assert(sizeof(MarshallableByteArray) == 16 && offsetof(MarshallableByteArray, size) == 8);

struct MarshallableRpcResponseEventParams {
    int32_t rpcId;
    RpcStatus status;
    // Payloads are matched to actions by position: the one at index i answers the action at index
    // i of the batch that was sent.
    const MarshallableByteArray* payloads;
    int32_t payloadCount;
};
// The two 32-bit fields fill the first 8 bytes, the pointer the next 8, and the count at 16 is
// padded to make 24.
static_assert(sizeof(MarshallableRpcResponseEventParams) == 24 &&
              offsetof(MarshallableRpcResponseEventParams, payloads) == 8 &&
              offsetof(MarshallableRpcResponseEventParams, payloadCount) == 16);

struct MarshallableDownstreamAction {
    int32_t method;
    // Being 8 bytes wide, the id is aligned to offset 8, which leaves 4 unused bytes after the
    // method.
    uint64_t id;
    const void* payload;
    int32_t payloadSize;
};
// The payload pointer lies at 16 and its size at 24; with 4 bytes of padding the record ends at
// 32, the step between neighbours in the actions array.
static_assert(sizeof(MarshallableDownstreamAction) == 32 && offsetof(MarshallableDownstreamAction, id) == 8 &&
              offsetof(MarshallableDownstreamAction, payloadSize) == 24);

struct MarshallableDownstreamActionEventParams {
    // Points to actionCount records laid out one after another, not to an array of pointers.
    const MarshallableDownstreamAction* actions;
    int32_t actionCount;
};
static_assert(sizeof(MarshallableDownstreamActionEventParams) == 16);

struct MarshallableClientSettingsUpdatedEventParams {
    const void* payload;
    int32_t payloadSize;
};
static_assert(sizeof(MarshallableClientSettingsUpdatedEventParams) == 16);

// The plugin passes these as plain numbers, counted from 0: CELL_CREATE is 3,
// GAME_ENTITY_TRANSLATE 8 and GAME_ENTITY_IN_VIEW 14. The event also decides which type the
// untyped record of EventFunction has to be cast to, so a shifted number would lead to reading the
// wrong record.
enum class GameEvent : int32_t {
    GAME_EVENT_UNKNOWN,
    SCENE_BEGIN,
    SCENE_END,
    CELL_CREATE,
    CELL_DELETE,
    CELL_BEGIN,
    CELL_END,
    CELL_CONTEXT,
    GAME_ENTITY_TRANSLATE,
    GAME_ENTITY_DISPOSE,
    GAME_ENTITY_VISIBLE,
    GAME_ENTITY_UPDATE,
    GAME_ENTITY_HIDDEN,
    GAME_ENTITY_DELETE,
    GAME_ENTITY_IN_VIEW
};

// Every other entity event carries the guid alone.
struct GameEntityTranslateParams {
    const char* guid;
    uint64_t serverTimestamp;
    void* entityData;
};
// Three fields of 8 bytes each, so there is no padding.
static_assert(sizeof(GameEntityTranslateParams) == 24);

struct GameEntityParams {
    const char* guid;
};

// Functions of the client that the plugin calls.
using CallFunction = void (*)(void* handle, const void* record);
using ReleaseFunction = void (*)(void* handle);
using EventFunction = void (*)(GameEvent event, const void* record);
using AllocateFunction = void (*)(int32_t size, void** data, void** handle);

// name, group and label in the log, arguments
#define N2_ENTRIES(ENTRY)                                                                                \
    ENTRY(N2PluginAddSnitchLog, "PluginBindings", "AddSnitchLog", const char* tag, const char* group,    \
          LogLevel level, const char* message)                                                           \
    ENTRY(N2PluginAddSnitchMarker, "", "", const char* message)                                          \
    ENTRY(N2PluginBeginTrace, "", "", const char* label)                                                 \
    ENTRY(N2PluginEndTrace, "", "")                                                                      \
    ENTRY(N2PluginGetDeviceCountryCode, "PluginBindings", "GetDeviceCountryCode", const char** text)     \
    ENTRY(N2PluginGetDeviceLanguageCode, "PluginBindings", "GetDeviceLanguageCode", const char** text)   \
    ENTRY(N2PluginGetDeviceTimezone, "PluginBindings", "GetDeviceTimezone", const char** text)           \
    ENTRY(N2PluginGetState, "", "", PluginState* state)                                                  \
    ENTRY(N2PluginOnPause, "PluginBindings", "OnPause")                                                  \
    ENTRY(N2PluginOnResume, "PluginBindings", "OnResume")                                                \
    ENTRY(N2PluginOnStart, "PluginBindings", "OnStart")                                                  \
    ENTRY(N2PluginOnStop, "PluginBindings", "OnStop")                                                    \
    ENTRY(N2PluginOnUpdate, "PluginBindings", "OnUpdate")                                                \
    ENTRY(N2PluginSetBackgroundMode, "PluginBindings", "SetExecutionMode", int32_t on)                   \
    ENTRY(N2PluginSetCallbacks, "PluginBindings", "SetCallbacks", CallFunction call,                     \
          ReleaseFunction release, void* channelAuth, void* locationUpdate, void* downstreamAction,      \
          void* syncRequested, void* clientSettingsUpdated)                                              \
    ENTRY(N2PluginSetProduct, "PluginBindings", "SetProduct", const char* name, const char* version)     \
    ENTRY(N2PluginSetUserAgent, "PluginBindings", "SetUserAgent", const char* agent)                     \
    ENTRY(N2PluginStartSnitch, "", "", uint16_t port)                                                    \
    ENTRY(N2PluginStopSnitch, "", "")                                                                    \
    ENTRY(N2PluginSync, "PluginBindings", "Sync")                                                        \
    ENTRY(N2MapAddView, "MapBindings", "AddView", int32_t* viewId, const ViewPoint* view)                \
    ENTRY(N2MapClearCache, "PluginBindings", "ClearCache")                                               \
    ENTRY(N2MapGetCompassHeading, "LocationBindings", "GetCurrentHeading", CompassHeading* heading)      \
    ENTRY(N2MapGetCurrentLocation, "LocationBindings", "GetCurrentLocation", Location* location)         \
    ENTRY(N2MapGetMaxViews, "", "", int32_t* count)                                                      \
    ENTRY(N2MapGetView, "", "", int32_t viewId, ViewPoint* view)                                         \
    ENTRY(N2MapGetViewCount, "", "", int32_t* count)                                                     \
    ENTRY(N2MapRemoveView, "", "", int32_t viewId)                                                       \
    ENTRY(N2MapSetView, "MapBindings", "SetView", int32_t viewId, const ViewPoint* view)                 \
    ENTRY(N2ServerProcessEvents, "GameBindings", "ProcessEvents", EventFunction event,                   \
          AllocateFunction allocate, ReleaseFunction release, int32_t* updatesLeft)                      \
    ENTRY(N2ServerRequestAuthToken, "AuthBindings", "RequestAuthToken  ", const char* providerId,        \
          const void* credentials, int32_t size, const SessionOptionsData* options)                      \
    ENTRY(N2ServerGenerateRpcId, "RpcBindings", "GenerateRpcId", int32_t* rpcId)                         \
    ENTRY(N2ServerSend, "RpcBindings", "Send", int32_t timeoutMs, int32_t retryDelayMs, int32_t count,   \
          const int32_t* methods, const void* bodies, const int32_t* sizes, int32_t rpcId, void* handle, \
          CallFunction call, ReleaseFunction release)                                                    \
    ENTRY(N2ServerSetDebugInfo, "RpcBindings", "SetDebugInfo", const void* bytes, int32_t size)          \
    ENTRY(N2ServerSetServer, "AuthBindings", "SetServer", const char* address)                           \
    ENTRY(N2ServerTerminateSession, "AuthBindings", "TerminateSession")                                  \
    ENTRY(N2GameFindEntitiesInView, "GameBindings", "FindEntitiesInView", int32_t viewId)

// The table has one function pointer for each line of N2_ENTRIES, in the order of that list. The
// order is the layout: if two entries changed places, the size would stay the same and the assert
// would pass, yet each call would land in the other function.
struct N2NativeBindings {
// Keeps just the name and the arguments; the group and the label are dropped here. The OnPause
// entry becomes ApiError (*N2PluginOnPause)(), since an entry without arguments leaves the list
// empty.
#define N2_FIELD(name, group, label, ...) ApiError (*name)(__VA_ARGS__);
    N2_ENTRIES(N2_FIELD)
#undef N2_FIELD
};
// 37 is the number of entries in the list and changes with it; at 8 bytes a pointer the table
// takes 296 bytes.
static_assert(sizeof(N2NativeBindings) == 37 * sizeof(void*));

// The one function that the plugin exports.
using GetN2Api = void (*)(N2NativeBindings* table);

}  // namespace Corvane::Platform::Mimeo

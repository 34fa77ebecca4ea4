#pragma once

#include "cmake/Precompiled.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/server/World.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"

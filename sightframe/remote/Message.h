#pragma once

#include "sightframe/serialization/BinaryFormat.h"

// Begins a message of the remote link: a record whose ID says
// what it is. Its fields stand in the order of their names.
#define SIGHTFRAME_MESSAGE(Name, Tag)                                          \
    static constexpr std::string_view kName = "Sightframe.Remote.Data." #Name; \
    static constexpr Guid ID = Tag##_guid

#pragma once
// What most sources of the server include, compiled once.
#include "engine/Precompiled.h"
#include "protocol/api/Endpoint.h"
#include "protocol/tables/Kinds.h"

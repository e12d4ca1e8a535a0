#pragma once
// What most sources of the server include, compiled once.
#include "engine/Precompiled.h"
#include "protocol/api/Endpoint.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/Quests.h"

/*
 * Names the AI, actor and spawn-settings classes for headers that need no full definition.
 */
#pragma once

namespace Radez::QV {
class Actor;
}

namespace Radez::QV::AI {
class AIArchive;
class AIController;
class AIScheduler;
class Gambit;
class GambitTarget;
class NavMeshAgentBridge;
}  // namespace Radez::QV::AI

namespace Radez::QV::Battle::Adjusters {
class ActorSpawnSettings;
}

#pragma once
// A figure of plain pieces with its motions, for trying things out before there are heroes.
#include "engine/animation/Animator.h"
#include "engine/render/Renderer.h"

namespace Radez::QV::Battle::Trial {

using namespace Engine;

// Builds the pieces below the object and gives it an animator: "Idle" and "Run" by the parameter "Velocity", "Attack" with its method
// Strike at the blow, "Down". Steps call the method Step.
Ref<Animator> BuildFigure(SceneObject& object, Colour clothes, Colour hair);

}  // namespace Radez::QV::Battle::Trial

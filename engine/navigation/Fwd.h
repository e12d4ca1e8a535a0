#pragma once

namespace Engine {

class NavAgent;
class NavObstacle;

}  // namespace Engine

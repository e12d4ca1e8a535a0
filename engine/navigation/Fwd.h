#pragma once

namespace Engine {

class NavAgent;
class NavLink;
class NavObstacle;

}  // namespace Engine

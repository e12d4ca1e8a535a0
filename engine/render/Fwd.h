/*
 * Declares rendering types by name alone, enough for pointers and references.
 */
#pragma once

namespace Engine {

class Display;
class DrawResources;
class Font;
struct Picture;
struct WindowEvent;

}  // namespace Engine

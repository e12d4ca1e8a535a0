/*
 * Declares the interface's types by name, so that headers can use pointers and references to them
 * without including their definitions; creating one or calling its members still needs the full
 * header.
 */
#pragma once
#include "engine/core/Fwd.h"

namespace Engine {

class Button;
class Camera;
class Canvas;
class CanvasGroup;
class CanvasMesh;
class ContentFit;
class Control;
class Graphic;
class GridLayout;
class HorizontalLayout;
class Image;
class Label;
class LayoutElement;
class LayoutGroup;
class ListCellView;
class ListDataSource;
class ListView;
class RawImage;
class Raycaster;
class RectMask;
class RectTransform;
class RenderTexture;
class ScrollRect;
class ShapeStyle;
class Slider;
class Sprite;
class SpritePackage;
class TextField;
class TextStyle;
class Texture;
class Toggle;
class VerticalLayout;
struct TouchHit;

}  // namespace Engine

#pragma once
#include "engine/core/Fwd.h"

namespace Engine {

class Camera;
class Canvas;
class CanvasGroup;
class CanvasMesh;
class ContentFit;
class Graphic;
class GridLayout;
class HorizontalLayout;
class Image;
class Label;
class LayoutElement;
class LayoutGroup;
class RawImage;
class Raycaster;
class RectMask;
class RectTransform;
class RenderTexture;
class ShapeStyle;
class Sprite;
class SpritePackage;
class TextStyle;
class Texture;
class VerticalLayout;
struct TouchHit;

}  // namespace Engine

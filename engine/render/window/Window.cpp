#include <SDL.h>
#include <malloc.h>

#include <cstdlib>
#include <future>

#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/render/Display.h"
#include "engine/render/window/Painter.h"
#include "engine/render/window/VirtualScreen.h"

// Last: X11 makes macros of everyday words.
#include <SDL_syswm.h>

#include "engine/render/ImageFile.h"

namespace Engine {
namespace {

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// When something happened that the window system stamped, in milliseconds of the same clock. One with another clock tells nothing: then
// it happened now.
double TimeOf(std::uint32_t stamp) {
  const double now = Now();
  const auto milliseconds = static_cast<std::uint32_t>(static_cast<std::uint64_t>(now * 1000));
  const auto ago = static_cast<std::int32_t>(milliseconds - stamp);
  return ago > 0 && ago < 1000 ? now - ago * 0.001 : now;
}

// The driver keeps its compiled programs among the user's files, which brings the first frame a good deal earlier; but a full disk would
// end the program.
bool HasRoomForPrograms() {
  const char* cache = getenv("XDG_CACHE_HOME");
  const char* home = cache ? cache : getenv("HOME");
  std::error_code error;
  std::filesystem::path folder = std::filesystem::absolute(home ? home : "", error);
  while (!std::filesystem::exists(folder, error) && folder.has_relative_path()) folder = folder.parent_path();  // the driver makes it
  const std::filesystem::space_info space = std::filesystem::space(folder, error);
  return !error && space.available > 256 << 20;
}

Key KeyOf(const SDL_Keysym& pressed) {
  if (pressed.mod & KMOD_CTRL) switch (pressed.sym) {
      case SDLK_a: return Key::SelectAll;
      case SDLK_c: return Key::Copy;
      case SDLK_x: return Key::Cut;
      default: break;
    }
  switch (pressed.sym) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Enter;
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    case SDLK_TAB: return Key::Tab;
    default: return Key::Other;
  }
}

bool IsDrawnByProcessor() {
  constexpr unsigned int rendererName = 0x1F01;  // GL_RENDERER
  const auto getString = reinterpret_cast<const char* (*)(unsigned int)>(SDL_GL_GetProcAddress("glGetString"));
  const char* name = getString ? getString(rendererName) : nullptr;
  return name && (std::strstr(name, "llvmpipe") || std::strstr(name, "softpipe"));
}

void SetIcon(SDL_Window& window, const Path& file) {
  std::optional<Pixels> icon = DecodeImage(ReadFile(file));
  if (!icon) return;
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(icon->bytes.data(), icon->width, icon->height, 32, 4 * icon->width, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(&window, surface);
  SDL_FreeSurface(surface);
}

// The driver of machines without a graphics card takes and returns large blocks every frame; kept, they save a third of its time.
const bool isMemoryTuned = mallopt(M_TRIM_THRESHOLD, 64 << 20) && mallopt(M_MMAP_THRESHOLD, 32 << 20);

class Window : public Display {
public:
  ~Window() override { Close(); }

  void BeginOpening(const DisplaySettings& settings) override;
  bool AwaitDriver(Seconds patience) override { return making.wait_for(patience) == std::future_status::ready; }
  void FinishOpening() override;
  void Close() override;
  bool IsOpen() const override { return painter != nullptr; }
  void TakeEvents(std::vector<WindowEvent>& events) override;
  void Draw(const Picture& picture) override;
  void Capture(const std::filesystem::path& file) override;
  bool Keep(TextureId target) override;
  void BringForward() override;
  glm::ivec2 Size() const override { return size; }
  float DotsPerInch() const override;
  void StartTyping(const Rect& field) override;
  void StopTyping() override { SDL_StopTextInput(); }
  void CopyText(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }

private:
  void FindScreen(const DisplaySettings& settings);
  int MakeWindow(const DisplaySettings& settings);
  bool MakeContext(const std::string& title, int samples);
  void Translate(const SDL_Event& event, std::vector<WindowEvent>& events);
  void FollowSize();
  vec2 FromTop(float x, float y) const { return {x - bar, size.y - y}; }  // from the window to the picture

  std::optional<VirtualScreen> screen;
  bool hasVideo = false;
  std::future<int> making;  // gives the samples of a pixel; until then the window and its context belong to another thread
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  std::unique_ptr<Card> card;
  std::unique_ptr<Painter> painter;
  float widest = 1;              // of the picture: its width by its height
  glm::ivec2 size{0};            // of the picture
  int bar = 0;                   // to its left and right
  glm::ivec2 place{0};           // of the window on the desktop, at first
  std::filesystem::path wanted;  // the file that the next picture goes to
  Picture shown;
  std::uint32_t shownVersion = 0;  // of its resources
  bool isShowing = false;          // off when the window may have lost it

  std::optional<std::uint32_t> stamp;  // of the window system, for the event that comes next
  bool isMouseDown = false;
};

void Window::BeginOpening(const DisplaySettings& settings) {
  Close();
  if (!HasRoomForPrograms()) setenv("MESA_SHADER_CACHE_DISABLE", "true", 0);

  if (settings.hidden && VirtualScreen::IsAvailable()) screen.emplace(settings.width, settings.height);
  try {
    FindScreen(settings);
    making = std::async(std::launch::async, &Window::MakeWindow, this, settings);
  } catch (...) {
    Close();
    throw;
  }
}

void Window::FindScreen(const DisplaySettings& settings) {
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11");  // OGRE draws on no other
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  hasVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
  if (!hasVideo) throw DisplayError(std::string("There is no screen to open a window on: ") + SDL_GetError());
  SDL_StopTextInput();
  SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);

  size = {settings.width, settings.height};
  widest = static_cast<float>(size.x) / size.y;
  bar = 0;
  place = {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED};
  SDL_Rect free;  // of panels
  if (screen || SDL_GetDisplayUsableBounds(0, &free) != 0) return;
  constexpr float share = 0.9f;  // beside it a frame and its title have room
  const vec2 room(free.w, free.h);
  size = glm::round(vec2(size) * share * std::min(room.x / size.x, room.y / size.y));
  place = glm::round(vec2(free.x, free.y) + (room - vec2(size)) * 0.5f);
}

// It is not shown yet, and its context is free for the thread that draws.
int Window::MakeWindow(const DisplaySettings& settings) {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  // Without a graphics card, smooth edges cost more than all the rest of a frame. A window without them tells who draws.
  const bool isSmooth = settings.samples > 0 && (settings.hidden || (MakeContext(settings.title, 0) && !IsDrawnByProcessor()));
  const int samples = isSmooth && MakeContext(settings.title, settings.samples) ? settings.samples : 0;
  if (!context) MakeContext(settings.title, 0);
  if (!context) throw DisplayError(std::string("The game needs OpenGL 3.3: ") + SDL_GetError());
  if (std::filesystem::exists(settings.icon)) SetIcon(*window, settings.icon);
  SDL_GL_MakeCurrent(window, nullptr);
  return samples;
}

void Window::FinishOpening() try {
  const int samples = making.get();
  if (SDL_GL_MakeCurrent(window, context) != 0) throw DisplayError(std::string("The window cannot be drawn on: ") + SDL_GetError());
  SDL_ShowWindow(window);
  SDL_GL_SetSwapInterval(1);
  SDL_GL_GetDrawableSize(window, &size.x, &size.y);
  const auto call = [](const char* name) { return reinterpret_cast<void (*)()>(SDL_GL_GetProcAddress(name)); };
  card = std::make_unique<Card>(
      size, samples,
      Card::Driver{.Nudge = IsDrawnByProcessor() ? call("glFlush") : nullptr, .ReleaseCompiler = call("glReleaseShaderCompiler")});
  painter = std::make_unique<Painter>(*card);
} catch (...) {
  Close();
  throw;
}

// With a window that is not shown yet, in place of the one before.
bool Window::MakeContext(const std::string& title, int samples) {
  if (context) SDL_GL_DeleteContext(context);
  if (window) SDL_DestroyWindow(window);
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0);
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
  window = SDL_CreateWindow(title.c_str(), place.x, place.y, size.x, size.y, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_HIDDEN);
  context = window ? SDL_GL_CreateContext(window) : nullptr;
  return context != nullptr;
}

void Window::Close() {
  if (making.valid()) std::exchange(making, {}).wait();
  painter.reset();
  card.reset();
  if (context) SDL_GL_DeleteContext(std::exchange(context, nullptr));
  if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
  if (std::exchange(hasVideo, false)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
  screen.reset();
  wanted.clear();
  isShowing = false;
}

void Window::Draw(const Picture& picture) {
  if (!window) return;
  const std::filesystem::path file = std::exchange(wanted, {});
  if (!file.empty()) WriteFile(file, EncodePng(card->Photograph([&] { painter->Paint(picture); })));
  // What stands on the screen already is not drawn again: a still popup costs next to nothing.
  const std::uint32_t version = picture.resources ? picture.resources->Version() : 0;
  if (isShowing && version == shownVersion && picture == shown) return;
  shown = picture;
  shownVersion = version;
  isShowing = true;
  painter->Paint(picture);
  SDL_GL_SwapWindow(window);
}

void Window::Capture(const std::filesystem::path& file) {
  if (!window) throw DisplayError("A picture of the screen needs a window.");
  wanted = file;
}

bool Window::Keep(TextureId target) {
  return window && shown.resources && card->PaintOnto(target, [&] { painter->Paint(shown); });
}

void Window::BringForward() {
  if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
  SDL_RaiseWindow(window);
}

float Window::DotsPerInch() const {
  float dots = 0;
  return window && !screen && SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &dots, nullptr, nullptr) == 0 ? dots : 0;
}

void Window::StartTyping(const Rect& field) {
  const SDL_Rect place{static_cast<int>(field.min.x) + bar, static_cast<int>(size.y - field.max.y), static_cast<int>(field.Size().x),
                       static_cast<int>(field.Size().y)};
  SDL_SetTextInputRect(&place);
  SDL_StartTextInput();
}

void Window::TakeEvents(std::vector<WindowEvent>& events) {
  if (!window) return;
  for (SDL_Event event; SDL_PollEvent(&event);) Translate(event, events);
}

void Window::FollowSize() {
  SDL_GL_GetDrawableSize(window, &size.x, &size.y);
  bar = std::max(size.x - static_cast<int>(std::ceil(size.y * widest)), 0) / 2;
  size.x -= 2 * bar;
  card->Resize(size, bar);
}

void Window::Translate(const SDL_Event& event, std::vector<WindowEvent>& events) {
  using Kind = WindowEvent::Kind;
  if (event.type == SDL_WINDOWEVENT) isShowing = false;
  if (event.type == SDL_SYSWMEVENT) {
    // Comes right before what it means.
    const SDL_SysWMmsg& message = *event.syswm.msg;
    if (message.subsystem != SDL_SYSWM_X11) return;
    const XEvent& original = message.msg.x11.event;
    if (original.type == ButtonPress || original.type == ButtonRelease) stamp = original.xbutton.time;
    if (original.type == MotionNotify) stamp = original.xmotion.time;
    return;
  }
  const std::optional<std::uint32_t> stamped = std::exchange(stamp, std::nullopt);
  const double lag = static_cast<std::int32_t>(SDL_GetTicks() - event.common.timestamp) * 0.001;
  const auto add = [&](Kind kind) -> WindowEvent& {
    return events.emplace_back(WindowEvent{.kind = kind, .time = stamped ? TimeOf(*stamped) : Now() - lag});
  };
  const auto addFinger = [&](Kind kind, std::int64_t finger, vec2 position) {
    // Behind the bars lies what has left the picture, and must not be pressed. A finger that is down may go there.
    if (kind == Kind::FingerDown && (position.x < 0 || position.x > size.x)) return;
    WindowEvent& added = add(kind);
    added.finger = finger;
    added.position = position;
  };

  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button != SDL_BUTTON_LEFT) break;
      isMouseDown = event.type == SDL_MOUSEBUTTONDOWN;
      addFinger(isMouseDown ? Kind::FingerDown : Kind::FingerUp, 0, FromTop(event.button.x, event.button.y));
      break;
    case SDL_MOUSEMOTION:
      if (isMouseDown) addFinger(Kind::FingerMoved, 0, FromTop(event.motion.x, event.motion.y));
      break;
    case SDL_MOUSEWHEEL:
      addFinger(Kind::Wheel, 0, FromTop(event.wheel.mouseX, event.wheel.mouseY));
      events.back().notches = event.wheel.preciseY;
      break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      addFinger(event.type == SDL_FINGERDOWN     ? Kind::FingerDown
                : event.type == SDL_FINGERMOTION ? Kind::FingerMoved
                                                 : Kind::FingerUp,
                event.tfinger.fingerId + 1, FromTop(event.tfinger.x * (size.x + 2 * bar), event.tfinger.y * size.y));
      break;
    case SDL_KEYDOWN:
      if (event.key.keysym.sym == SDLK_v && event.key.keysym.mod & KMOD_CTRL) {
        char* text = SDL_GetClipboardText();
        if (text && *text) add(Kind::Typed).text = text;
        SDL_free(text);
        break;
      }
      [[fallthrough]];
    case SDL_KEYUP: {
      WindowEvent& added = add(event.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp);
      added.key = KeyOf(event.key.keysym);
      added.isShifted = event.key.keysym.mod & KMOD_SHIFT;
      break;
    }
    case SDL_TEXTINPUT: add(Kind::Typed).text = event.text.text; break;
    case SDL_TEXTEDITING: add(Kind::Composing).text = event.edit.text; break;
    case SDL_QUIT: add(Kind::Quit); break;
    case SDL_WINDOWEVENT:
      switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
          FollowSize();
          add(Kind::Resized);
          break;
        case SDL_WINDOWEVENT_MINIMIZED: add(Kind::Hidden); break;
        case SDL_WINDOWEVENT_RESTORED: add(Kind::Shown); break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
          if (std::exchange(isMouseDown, false)) add(Kind::FingerLost);
          add(Kind::Left);
          break;
        case SDL_WINDOWEVENT_FOCUS_GAINED: add(Kind::Returned); break;
        default: break;
      }
      break;
    default: break;
  }
}

}  // namespace

void ShowErrorBox(const std::string& title, const std::string& message) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), message.c_str(), nullptr);
}

std::unique_ptr<Display> MakeWindow() { return std::make_unique<Window>(); }

}  // namespace Engine

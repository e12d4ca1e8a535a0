#pragma once
// Shows a movie: shots of flat pictures, one behind the other, that drift past each other, and one sound. It runs on real time, with or
// without a window.
#include "engine/audio/Audio.h"
#include "engine/ui/Label.h"
#include "engine/ui/Texture.h"

namespace Engine {

// The file of a movie, as a settings asset.
class Movie : public Asset {
public:
  // It covers the screen at size 1, and moves evenly while its shot lasts. A place is how far right and up the picture's middle lies, in
  // widths of the screen, and its size.
  struct Layer {
    FIELDS(Layer, (Ref<Texture>, picture), (vec3, from, 0, 0, 1), (vec3, to, 0, 0, 1), (Colour, color, Colour::White),
           (std::optional<Colour>, toColor))
  };
  struct Shot {
    FIELDS(Shot, (float, time), (std::string, subtitle), (std::vector<Layer>, layers))  // the subtitle is a term
  };

private:
  FIELDS(Movie, (float, length, 1), (std::vector<Shot>, shots), (std::string, cueSheet), (std::string, cueName),
         (float, dip))  // seconds in which a shot comes out of the dark, and goes into it before the next

public:
  float Length() const { return length; }
  const std::vector<Shot>& Shots() const { return shots; }  // in order of time
  float Dip() const { return dip; }
  const std::string& CueSheet() const { return cueSheet; }
  const std::string& CueName() const { return cueName; }
};

enum class MovieStatus : std::uint8_t { Stopped, Preparing, Playing, PlayEnd, Error };

class MoviePlayer : public Component {
  FIELDS(MoviePlayer, (std::string, file), (Ref<Label>, subtitle))

public:
  void OnFrame() override;
  void OnDestroyed() override { sound.Stop(); }
  const ClassInfo* NeededTransform() const override;

  void SetFile(std::string path) { file = std::move(path); }  // of a built-in resource
  void Prepare();
  // From here on it never reads Stopped before its end: whoever waits goes on at Stopped, PlayEnd or Error. A missing file is an Error.
  void Start();
  void Pause(bool value) { isPaused = value; }
  void Stop();
  MovieStatus Status() const { return status; }

private:
  void Show();
  void ShowLayer(std::size_t number, const Movie::Layer* layer, float share, float brightness);

  Ref<Movie> movie;
  std::vector<Ref<RawImage>> sheets;
  MovieStatus status = MovieStatus::Stopped;
  Playback sound;
  float time = 0;
  bool isPaused = false;
};

}  // namespace Engine

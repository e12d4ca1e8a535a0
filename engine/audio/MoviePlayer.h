#pragma once
// Shows a movie: still pictures, each at its time, and one sound. It runs on real time, with or without a window.
#include "engine/audio/Audio.h"
#include "engine/ui/Label.h"
#include "engine/ui/Texture.h"

namespace Engine {

// The file of a movie, as a settings asset.
class Movie : public Asset {
public:
  struct Still {
    FIELDS(Still, (float, time), (Ref<Texture>, picture), (std::string, subtitle))  // a term
  };

private:
  FIELDS(Movie, (float, length, 1), (std::vector<Still>, stills), (std::string, cueSheet), (std::string, cueName),
         (float, dip))  // seconds in which a picture comes out of the dark, and goes into it before the next

public:
  float Length() const { return length; }
  const std::vector<Still>& Stills() const { return stills; }  // in order of time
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

  void SetFile(std::string path) { file = std::move(path); }  // of a built-in resource
  void Prepare();
  // From here on it never reads Stopped before its end: whoever waits goes on at Stopped, PlayEnd or Error. A missing file is an Error.
  void Start();
  void Pause(bool value) { isPaused = value; }
  void Stop();
  MovieStatus Status() const { return status; }
  // What is to be seen now; a RawImage beside it shows it by itself.
  Ref<Texture> Picture() const;

private:
  void Show() const;

  Ref<Movie> movie;
  MovieStatus status = MovieStatus::Stopped;
  Playback sound;
  float time = 0;
  bool isPaused = false;
};

}  // namespace Engine

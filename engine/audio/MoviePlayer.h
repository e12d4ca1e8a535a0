#pragma once
// Shows a movie: one world after the other, each with a camera of its own, below one sound. It runs on real time, with or without a window.
#include "engine/audio/Audio.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Label.h"

namespace Engine {

// The file of a movie, as a settings asset.
class Movie : public Asset {
public:
  struct Shot {
    FIELDS(Shot, (float, time), (std::string, subtitle),  // a term
           (Ref<SceneObject>, stage))                     // the template of its world, which moves by itself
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
  FIELDS(MoviePlayer, (std::string, file), (Ref<Label>, subtitle), (Ref<Graphic>, veil))

public:
  void OnFrame() override;
  void OnDestroyed() override;

  void SetFile(std::string path) { file = std::move(path); }  // of a built-in resource
  void Prepare();
  // From here on it never reads Stopped before its end: whoever waits goes on at Stopped, PlayEnd or Error. A missing file is an Error.
  void Start();
  void Pause(bool value) { isPaused = value; }  // what moves on its stage goes by the game's time
  void Stop();
  MovieStatus Status() const { return status; }

private:
  void Show();
  void CutTo(const Movie::Shot& shot);

  Ref<Movie> movie;
  const Movie::Shot* shown = nullptr;
  Ref<SceneObject> stage;
  MovieStatus status = MovieStatus::Stopped;
  Playback sound;
  float time = 0;
  bool isPaused = false;
};

}  // namespace Engine

#pragma once

namespace Engine::Audio {

// Short sounds that begin in this frame or the next take their time, and are not heard: they tell of what is long past.
void Hush();

}  // namespace Engine::Audio

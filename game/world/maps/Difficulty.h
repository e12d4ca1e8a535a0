#pragma once
// A map is made once and played at several difficulties. What may differ between them is a difficulty property:
//
//   keyLevel: 5
//   bossLevel: {Default: 8, Variants: [{Difficulty: 2, Value: 30}]}
#include "engine/core/Fields.h"
#include "engine/core/Single.h"

namespace Radez::QV::Maps {

// Holds the difficulty in force. The start of a battle sets it, and it stays until the next.
class DifficultyManager {
public:
  static constexpr std::uint8_t Default = 0;

  static DifficultyManager& Instance() { return Engine::Single<DifficultyManager>(); }
  static std::uint8_t Current() { return Instance().current; }
  static void ChangeTo(std::uint8_t difficulty) { Instance().current = difficulty; }

private:
  std::uint8_t current = Default;
};

// Another difficulty is in force as long as this lives.
class DifficultyScope {
public:
  explicit DifficultyScope(std::uint8_t difficulty) : lastDifficulty(DifficultyManager::Current()) {
    DifficultyManager::ChangeTo(difficulty);
  }
  DifficultyScope(const DifficultyScope&) = delete;
  DifficultyScope& operator=(const DifficultyScope&) = delete;
  ~DifficultyScope() { DifficultyManager::ChangeTo(lastDifficulty); }

private:
  std::uint8_t lastDifficulty;
};

template <class T>
struct DifficultyVariant {
  FIELDS(DifficultyVariant, (std::uint8_t, Difficulty), (T, Value))  // a whole value: it takes nothing from the default
};

template <class T>
struct DifficultyProperty {
  FIELDS(DifficultyProperty, (T, Default), (std::vector<DifficultyVariant<T>>, Variants))

  // Of the first variant for the difficulty in force, else the default.
  const T& Value() const {
    const DifficultyVariant<T>* variant = VariantInForce();
    return variant ? variant->Value : Default;
  }
  const T* operator->() const { return &Value(); }
  bool IsDefaultOrOverriden() const { return DifficultyManager::Current() == DifficultyManager::Default || VariantInForce(); }

  void SetVariant(std::uint8_t difficulty, T value) {
    const auto present = std::ranges::find(Variants, difficulty, &DifficultyVariant<T>::Difficulty);
    if (present != Variants.end())
      present->Value = std::move(value);
    else
      Variants.push_back({difficulty, std::move(value)});
  }

private:
  const DifficultyVariant<T>* VariantInForce() const {
    const std::uint8_t difficulty = DifficultyManager::Current();
    if (difficulty == DifficultyManager::Default) return nullptr;
    const auto found = std::ranges::find(Variants, difficulty, &DifficultyVariant<T>::Difficulty);
    return found == Variants.end() ? nullptr : &*found;
  }
};

using IntProperty = DifficultyProperty<std::int32_t>;

}  // namespace Radez::QV::Maps

#pragma once
// What a player gets, and what he pays with.
#include "protocol/tables/Items.h"
#include "server/Call.h"

namespace Radez::QV::Server {

using Protocol::PresentType;
enum class PresentReason : std::uint8_t {
  Mission = 1,
  Gacha = 2,
  Apology = 4,
  Quest = 6,
  HeroScenario = 21,
  Shop = 23,
  LoginBonus = 24,
  StartCampaign = 32
};

struct Reward {
  std::uint8_t Type;
  std::uint32_t Id;
  std::uint32_t Amount;

  static Reward Item(std::uint32_t itemId, std::uint32_t amount) { return {NumberOf(PresentType::Item), itemId, amount}; }
  static Reward Jewels(std::uint32_t amount) { return {NumberOf(PresentType::Jewel), 0, amount}; }
  static Reward Money(Protocol::WalletType wallet, std::uint32_t amount) {
    return {NumberOf(PresentType::Wallet), NumberOf(wallet), amount};
  }
  Protocol::RewardViewModelData Shown() const { return {Type, Id, Amount}; }
};

// Gives the player what he has won; a hero whom he has already turns into what awakens him. False when the game has no such thing.
bool Pay(Call& call, const Reward& reward);
// Equipment needs room in its box.
bool HasRoomFor(const Call& call, const Reward& reward);
// Takes items, jewels or money, or refuses the call.
void Charge(Call& call, const Reward& price);

// --- Stamina: it comes back by itself, up to what the rank allows ---
std::uint16_t MaxStamina(const Call& call);
// Refuses the call when more is taken than there is.
void ChangeStamina(Call& call, std::int32_t change);

// --- The present box ---
void PutIntoBox(Call& call, const Reward& reward, PresentReason reason, std::uint32_t reasonId = 0);
std::vector<StoredPresent> OpenBox(const Call& call);  // without what has expired
void KeepBox(Call& call, const std::vector<StoredPresent>& box);
void RecountBox(Call& call);

}  // namespace Radez::QV::Server

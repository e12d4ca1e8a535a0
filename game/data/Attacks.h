#pragma once
// Normal attacks, by the job that knows them.
#include "game/data/Table.h"
#include "protocol/tables/Attacks.h"

namespace Radez::QV::Models {

struct Attack : Protocol::Attack {};
struct Attacks : Table<Attack> {
  using Attack = Models::Attack;
};

struct AttackMove : Protocol::AttackMove {};
struct AttackMoves : Table<AttackMove> {
  using AttackMove = Models::AttackMove;
};

struct FlickAttack : Protocol::FlickAttack {};
struct FlickAttacks : Table<FlickAttack> {
  using FlickAttack = Models::FlickAttack;
};

}  // namespace Radez::QV::Models

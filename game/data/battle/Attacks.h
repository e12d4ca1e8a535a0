#pragma once
// Normal attacks and attack moves, by the job that knows them. Every hero of a job has the same.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Attacks.h"

namespace Radez::QV::Models {

struct Attack : Protocol::Attack {};
struct Attacks : Table<Attack> {
  using Attack = Models::Attack;
};
struct FeverAttack : Protocol::FeverAttack {};
struct FeverAttacks : Table<FeverAttack> {
  using FeverAttack = Models::FeverAttack;
};
struct FlickAttack : Protocol::FlickAttack {};
struct FlickAttacks : Table<FlickAttack> {
  using FlickAttack = Models::FlickAttack;
};
struct FeverFlickAttack : Protocol::FeverFlickAttack {};
struct FeverFlickAttacks : Table<FeverFlickAttack> {
  using FeverFlickAttack = Models::FeverFlickAttack;
};

// What a hero does in place of the next tap when the target stands at the right distance. Here, and wherever an action has its own
// hits, the motion deals them in the order of the file.
struct AttackMove : Protocol::AttackMove {
  RowList<AttackMoveCollider> AttackMoveColliders() const;
  RowList<FeverAttackMoveCollider> FeverAttackMoveColliders() const;
};
struct AttackMoves : Table<AttackMove> {
  using AttackMove = Models::AttackMove;
};

struct AttackMoveCollider : Protocol::AttackMoveCollider {
  RowPtr<Models::AttackMove> AttackMove() const;
};
struct AttackMoveColliders : Table<AttackMoveCollider> {
  using AttackMoveCollider = Models::AttackMoveCollider;
};
struct FeverAttackMoveCollider : Protocol::FeverAttackMoveCollider {
  RowPtr<Models::AttackMove> AttackMove() const;
};
struct FeverAttackMoveColliders : Table<FeverAttackMoveCollider> {
  using FeverAttackMoveCollider = Models::FeverAttackMoveCollider;
};

// The rows of a job, in the order of their ids.
template <class R>
RowList<R> AttacksOfJob(std::uint8_t job) {
  return Table<R>::template Every<&R::JobType>(job).OrderBy([](const R& row) { return row.Id; });
}

}  // namespace Radez::QV::Models

/*
 * Links attack moves with their colliders, normal and fever, in both directions through the move's
 * id.
 */
#include "game/data/battle/Attacks.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Attack)
REGISTER_TABLE(FeverAttack)
REGISTER_TABLE(FlickAttack)
REGISTER_TABLE(FeverFlickAttack)
REGISTER_TABLE(AttackMove)
REGISTER_TABLE(AttackMoveCollider)
REGISTER_TABLE(FeverAttackMoveCollider)

RowList<AttackMoveCollider> AttackMove::AttackMoveColliders() const {
  // One move may have several colliders. The list is looked up in the table at each call, so a
  // battle that needs it unchanged must hold on to it.
  return AttackMoveColliders::Every<&AttackMoveCollider::AttackMoveId>(Id);
}
RowList<FeverAttackMoveCollider> AttackMove::FeverAttackMoveColliders() const {
  return FeverAttackMoveColliders::Every<&FeverAttackMoveCollider::AttackMoveId>(Id);
}

RowPtr<AttackMove> AttackMoveCollider::AttackMove() const { return AttackMoves::First<&AttackMove::Id>(AttackMoveId); }
RowPtr<AttackMove> FeverAttackMoveCollider::AttackMove() const { return AttackMoves::First<&AttackMove::Id>(AttackMoveId); }

}  // namespace Radez::QV::Models

#pragma once
#include "server/Call.h"

namespace Radez::QV::Server {

// A hero who belongs to no party yet joins the first, where its cost allows it: the last member makes way whose place he can take. He
// brings a weapon of his own job.
void LetNewestFight(Call& call);

// Older servers gave him one that somebody of the party carried already. Such a party could not be saved.
void TakeBackDoubles(Call& call);

}  // namespace Radez::QV::Server

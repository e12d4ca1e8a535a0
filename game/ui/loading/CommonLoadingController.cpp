/*
 * Registers the component, whose accessors hand out its three references.
 */
#include "game/ui/loading/CommonLoadingController.h"

namespace Radez::QV::UI {

REGISTER(CommonLoadingController)

}  // namespace Radez::QV::UI

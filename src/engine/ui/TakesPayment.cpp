/*
 * Marks buttons by a component on their entity: Set adds it if needed and switches it on or off,
 * and Is accepts only an enabled one.
 */
#include "engine/ui/TakesPayment.h"

#include "engine/ui/Control.h"

namespace Engine {
namespace {
const RegisterComponents<TakesPayment> registered;
}

void TakesPayment::Set(const Control& button, bool value) {
    button.Owner().GetOrAdd<TakesPayment>().SetEnabled(value);
}

bool TakesPayment::Is(const Control& button) {
    const auto* mark = button.Owner().Get<TakesPayment>();
    return mark && mark->Enabled();
}

}  // namespace Engine

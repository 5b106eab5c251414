/*
 * Keeps the two callbacks that a controller hands to its view and runs them when a subclass
 * reports a finished transition; empty ones are skipped.
 */
#include "ui/framework/View.h"

namespace Stratolance {

void View::SetCallbacks(std::function<void()> present, std::function<void()> dismiss) {
    finishedPresentingCallback = std::move(present);
    finishedDismissingCallback = std::move(dismiss);
}

void View::FinishPresenting() {
    if (finishedPresentingCallback) finishedPresentingCallback();
}

void View::FinishDismissing() {
    if (finishedDismissingCallback) finishedDismissingCallback();
}

}  // namespace Stratolance

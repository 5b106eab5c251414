/*
 * Turns a count into a short label and hides the whole entity when there is nothing to report. The
 * view is registered with the BadgeSystem from OnCreate to OnDestroy.
 */
#include "ui/framework/widgets/BadgeView.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<BadgeView> registered;
constexpr int LargestNumber = 99;
}  // namespace

void BadgeView::OnCreate() {
    // Comes before Register, so that it can't overwrite a number set during registration.
    SetBadgeNumber(0);
    BadgeSystem::Register(*this);
}
void BadgeView::OnDestroy() {
    BadgeSystem::Deregister(*this);
}

void BadgeView::SetBadgeNumber(int amount) {
    if (amount < 1) return Owner().SetActive(false);
    SetText(hideNumber ? "!" : amount > LargestNumber ? "99+" : std::to_string(amount));
}

void BadgeView::SetText(const std::string& text) {
    if (label) label->SetText(text);
    Owner().SetActive(true);
}

void BadgeView::Describe(Engine::Fields& fields) {
    fields("badge", type)("label", label)("hideNumber", hideNumber);
}

}  // namespace Stratolance

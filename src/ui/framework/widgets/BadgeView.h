#pragma once

#include "core/badges/BadgeSystem.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// Small mark on a button or tab that shows the number of new things behind it. Updated by the BadgeSystem:
///     {"field": "chatButton", "stack": [{"field": "chatBadge", "dock": "TopRight", "inset": [-12, -12],
///         "components": [{"type": "BadgeView", "badge": "TotalUnseenChatMessages"}]}]}
class BadgeView final : public Engine::Component, public IBadgeView {
public:
    BadgeType Type() const override { return type; }
    /// Hides the badge if amount is less than 1. Shows "99+" from 100 on.
    void SetBadgeNumber(int amount) override;
    void SetText(const std::string& text);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    BadgeType type = BadgeType::None;
    Engine::Ref<Engine::Text> label;
    /// True if the badge shows "!" instead of the number.
    bool hideNumber = false;
};

}  // namespace Stratolance

#pragma once

#include "core/badges/BadgeSystem.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// The small mark on a button or a tab that tells how much waits behind it. It follows the BadgeSystem by itself:
///     {"field": "chatButton", "stack": [{"field": "chatBadge", "dock": "TopRight", "inset": [-12, -12],
///         "components": [{"type": "BadgeView", "badge": "TotalUnseenChatMessages"}]}]}
class BadgeView final : public Engine::Component, public IBadgeView {
public:
    BadgeType Type() const override { return type; }
    /// Hidden below 1; "99+" from 100 on.
    void SetBadgeNumber(int amount) override;
    void SetText(const std::string& text);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    BadgeType type = BadgeType::None;
    Engine::Ref<Engine::Text> label;
    /// Shows "!" instead.
    bool hideNumber = false;
};

}  // namespace Stratolance

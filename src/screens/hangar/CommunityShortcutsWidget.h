#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

class ConstantsData;

/// Brings friends into the game, and the player to those who talk about it.
class CommunityShortcutsWidget final : public Engine::Component {
public:
    /// The configuration must outlive it.
    void Setup(const ConstantsData& constants);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

private:
    void InviteFriends() const;

    Engine::Ref<Engine::Button> referralButton, groupChatButton;
    const ConstantsData* constantsData = nullptr;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance

#pragma once

#include <functional>

#include "engine/ui/Pointer.h"

namespace Harrowen::Platform::Popups {

/// Keeps the back key for a page while it is shown, a gamepad's too: the screen behind it doesn't get it, but one that
/// the game shows above the page does.
class BackButton final : public Engine::Component, public Engine::IKeyFocus {
public:
    void Initialize(std::function<void()> onBackButtonClicked) { clicked = std::move(onBackButtonClicked); }

    void OnFrame() override;
    bool OnKey(const Engine::KeyEvent& key) override;

private:
    bool IsCovered() const;

    std::function<void()> clicked;
};

}  // namespace Harrowen::Platform::Popups

#pragma once

#include <functional>

#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"

namespace Harrowen::Platform::Popups {

/// Receives the back key, or the back button of a gamepad, while a page is visible. Screens behind the page don't
/// receive it, but a screen that the game opens above the page does.
class BackButton final : public Engine::Component, public Engine::IKeyFocus {
public:
    void Initialize(std::function<void()> onBackButtonClicked) { clicked = std::move(onBackButtonClicked); }

    void OnFrame() override;
    void OnDisable() override;
    bool OnKey(const Engine::KeyEvent& key) override;

private:
    bool IsOnPage(const Engine::Entity& entity) const;
    bool IsCovered() const;

    std::function<void()> clicked;
    /// Control that was selected before the page first appeared. Selected again when the page closes.
    Engine::Ref<Engine::Control> before;
};

}  // namespace Harrowen::Platform::Popups

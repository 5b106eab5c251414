#pragma once

#include <functional>

#include "engine/ui/Control.h"
#include "engine/ui/ScrollArea.h"

namespace Stratolance {

/// Cards beside each other, each as wide as the carousel, and a button that leads to the next one and from the last to
/// the first.
class Carousel final : public Engine::Component {
public:
    /// Adds a copy of a template; setup fills it.
    template <class T>
    void AddCard(const T& cardTemplate, const std::function<void(T&)>& setup = {}) {
        T& card = *cardTemplate.Owner().Clone(&scrollRect->Content()->Owner()).template Get<T>();
        if (setup) setup(card);
        needsUpdate = true;
    }
    void Clear();
    void Advance();

    /// Whether the cards are laid out anew in the next frame.
    bool NeedsUpdate() const { return needsUpdate; }
    void SetNeedsUpdate(bool value) { needsUpdate = value; }

    void Describe(Engine::Fields& fields) override { fields("scrollRect", scrollRect)("advanceButton", advanceButton); }
    void OnCreate() override;
    void OnFrame() override;

private:
    int CardCount() const { return scrollRect->Content()->Owner().ChildCount(); }
    void Resize(float cardWidth);

    Engine::Ref<Engine::ScrollArea> scrollRect;
    Engine::Ref<Engine::Button> advanceButton;
    bool needsUpdate = false;
    float shownWidth = 0;
    Engine::Subscription advancing;
};

}  // namespace Stratolance

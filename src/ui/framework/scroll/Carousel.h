#pragma once

#include <functional>

#include "engine/ui/Control.h"
#include "engine/ui/ScrollArea.h"

namespace Stratolance {

/// A row of cards, each as wide as the carousel, with a button that shows the next one. After the last card comes the
/// first.
class Carousel final : public Engine::Component {
public:
    /// Adds a copy of a template. setup fills it.
    template <class T>
    void AddCard(const T& cardTemplate, const std::function<void(T&)>& setup = {}) {
        T& card = *cardTemplate.Owner().Clone(&scrollRect->Content()->Owner()).template Get<T>();
        if (setup) setup(card);
        needsUpdate = true;
    }
    void Clear();
    void Advance();

    /// True if the cards will be arranged again in the next frame.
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

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/world/Entity.h"

namespace Stratolance {

/// What a view does to the screens below it.
enum class CompositionMode : uint8_t {
    Fullscreen,  // covers them: they are hidden as soon as it is fully visible
    Popup,       // stands on them
    Overlay      // floats over everything and stays out of its way
};

/// What a screen looks like: the component at the top of the objects that MakeView creates. It holds the widgets, a
/// ViewController decides what they do. Derive from RegularView, not from this.
///
/// The view's canvas lies on a child of its object and the views that stand on it are further children, so hiding the
/// canvas of a screen leaves those above it visible.
class View : public Engine::Component {
public:
    virtual CompositionMode GetCompositionMode() const = 0;
    /// Names of the onboarding steps and the reminders that belong to this screen.
    virtual std::vector<std::string> OnboardingSteps() const { return {}; }
    virtual std::vector<std::string> Reminders() const { return {}; }

    /// The view that it was added to; null for none.
    virtual View* Parent() const = 0;
    virtual void AddAsSubview(View* parent) = 0;
    /// How far in front of others it is drawn.
    virtual float GetDepth() const = 0;
    /// Once, as soon as the view is complete and long before it is shown.
    virtual void OnInstantiate() = 0;

    /// present runs whenever the view has become fully visible, dismiss when it has been hidden.
    void SetCallbacks(std::function<void()> present, std::function<void()> dismiss);

protected:
    // For those who derive from this.
    void FinishPresenting();
    void FinishDismissing();

private:
    std::function<void()> finishedPresentingCallback, finishedDismissingCallback;
};

}  // namespace Stratolance

/*
 * Fades views in when they are enabled and out through Hide, and reports to Framework when they
 * are shown and hidden. Enabling starts the fade-in, whose end leads to Shown. Hide ends by
 * disabling the entity, so OnDisable reports a view as hidden whether it faded out or was switched
 * off directly. whenHidden also marks a running fade-out, and the code that takes it out has to
 * disable the view and call it.
 */
#include "ui/framework/RegularView.h"

#include "ui/framework/Framework.h"

namespace Stratolance {
namespace {
constexpr float FadeInSeconds = 0.45f;
}

void RegularView::OnInstantiate() {
    auto canvas = Owner().GetInChildren<Engine::Canvas>(true);
    if (!canvas) return;
    canvas->SetSortingOrder(sortingOrder);
    canvas->SetReceivesPointers(touchable);
    if (!fadesIn) return;
    group = &canvas->Owner().GetOrAdd<Engine::CanvasGroup>();
    group->SetAlpha(0);
}

void RegularView::AddAsSubview(View* parent) {
    parentView = parent;
    Owner().SetParent(parent ? &parent->Owner() : nullptr, false);
}

// Walks up the parents and at each level looks only at the siblings after the branch it came from,
// because later ones count as on top. Coming from a child at index 2, it checks 3 and up; for this
// view itself, it checks all children.
bool RegularView::IsCovered() const {
    const Engine::Entity* below = nullptr;
    for (const View* view = this; view; view = view->Parent()) {
        const Engine::Entity& owner = view->Owner();
        for (int i = below ? below->SiblingIndex() + 1 : 0; i < owner.ChildCount(); ++i) {
            const auto above = owner.Child(i).Get<View>();
            if (above && owner.Child(i).ActiveSelf() && above->GetCompositionMode() != CompositionMode::Overlay)
                return true;
        }
        below = &owner;
    }
    return false;
}

float RegularView::GetDepth() const {
    if (!parentView) throw std::logic_error("RegularView cannot be a root view in the hierarchy.");
    return parentView->GetDepth();
}

void RegularView::OnEnable() {
    // Without a group there is nothing to fade, so the view counts as shown at once.
    if (!group) return Shown();
    group->SetAlpha(0);
    fading = StartRoutine(FadeIn());
}

Engine::Routine RegularView::FadeIn() {
    co_await Engine::EndOfFrame();
    // Unscaled time, because popups also fade while the game is paused.
    if (group) Engine::Fade(*group, 1, FadeInSeconds).SetUnscaled().OnComplete([this] { Shown(); });
}

void RegularView::Hide(std::function<void()> onCompletion, float seconds) {
    auto canvas = Owner().GetInChildren<Engine::Canvas>(true);
    if (whenHidden || !canvas) return;
    if (!group) group = &canvas->Owner().GetOrAdd<Engine::CanvasGroup>();
    fading.Stop();
    // Completing a running fade-in may jump to full opacity. Restoring the old value, say 0.4,
    // lets the fade-out start from there.
    float alpha = group->Alpha();
    Engine::CompleteTweens(*group);
    group->SetAlpha(alpha);
    // Needs a callable even without onCompletion, because an empty whenHidden means that no
    // fade-out is running.
    whenHidden = onCompletion ? std::move(onCompletion) : [] {};
    hiding = Engine::Fade(*group, 0, seconds);
    hiding.SetUnscaled();
    hiding.OnComplete([this] {
        // Taken out before disabling, since OnDisable kills the tween and HidingEnded must then
        // find nothing left to do.
        auto hidden = std::exchange(whenHidden, {});
        Owner().SetActive(false);
        hidden();
    });
    hiding.OnKill([self = Engine::Ref<RegularView>(this)] {
        if (self) self->HidingEnded();
    });
}

void RegularView::HidingEnded() {
    if (!whenHidden) return;  // the fade has reached its end normally
    // Wait until the next frame: the fade may have been ended by code that is just disabling other screens.
    GetWorld().Post([self = Engine::Ref<RegularView>(this), hidden = std::exchange(whenHidden, {})] {
        if (!self) return;
        self->Owner().SetActive(false);
        hidden();
    });
}

void RegularView::Shown() {
    Framework::Current().OnViewShown(*this);
    FinishPresenting();
}

void RegularView::OnDisable() {
    fading.Stop();
    hiding.Kill();
    if (group) {
        Engine::CompleteTweens(*group);
        group->SetAlpha(0);
    }
    Framework::Current().OnViewHidden(*this);
    FinishDismissing();
}

void AttachableView::OnInstantiate() {
    RegularView::OnInstantiate();
    auto canvas = Owner().GetInChildren<Engine::Canvas>(true);
    if (!baseObject && canvas) baseObject = &canvas->Owner();
}

void AttachableView::Show() {
    // The screen may have moved the base object out of this entity, so both are switched.
    Owner().SetActive(true);
    if (baseObject) baseObject->SetActive(true);
    OnShown();
}

// For callers of this type, this replaces the fading Hide of the base class: the tab disappears at
// once.
void AttachableView::Hide() {
    Owner().SetActive(false);
    if (baseObject) baseObject->SetActive(false);
    OnHidden();
}

}  // namespace Stratolance

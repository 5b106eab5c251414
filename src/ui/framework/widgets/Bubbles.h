#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// Speech bubble that explains the widget beside it, until it is hidden.
class InfoBubbleView final : public Engine::Component {
public:
    void SetTitle(const std::string& text);
    void SetMessage(const std::string& text);
    /// Hides the message, so that the title has the whole bubble.
    void ExpandTitle();
    void Show() { Owner().SetActive(true); }
    void Hide() { Owner().SetActive(false); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> title, message;
};

// Widgets for the onboarding of new players. They are hidden until one of its steps needs them.

/// Frame with an arrow around the button that the player should press.
class ButtonHighlight final : public Engine::Component {
public:
    /// Sets the text. If it is empty, the arrow is hidden, too.
    void Setup(const std::string& text);
    void SetActive(bool active) { Owner().SetActive(active); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> highlightText;
    Engine::Ref<Engine::Entity> highlightMovingArrow;
};

/// Speech bubble in which a character explains the widget that it points at.
class OnboardingBubble final : public Engine::Component {
public:
    void Setup(const std::string& titleKey, const std::string& message);
    void SetActive(bool active) { Owner().SetActive(active); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> bubbleTitle, bubbleMessage;
};

/// One of the dots that show the progress of a dialogue.
class DialogProgressButton final : public Engine::Component {
public:
    void SetProgressIconEnable(bool enable) { progressIcon->SetAlpha(enable ? 1 : 0.15f); }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> progressIcon;
};

}  // namespace Stratolance

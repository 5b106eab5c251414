#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// Explains what it stands beside, until it is hidden again.
class InfoBubbleView final : public Engine::Component {
public:
    void SetTitle(const std::string& text);
    void SetMessage(const std::string& text);
    /// It stands alone, without a message.
    void ExpandTitle();
    void Show() { Owner().SetActive(true); }
    void Hide() { Owner().SetActive(false); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> title, message;
};

// For new players. Hidden until a step of the onboarding needs them.

/// A frame with an arrow around the button that the player is to press.
class ButtonHighlight final : public Engine::Component {
public:
    /// The arrow comes and goes with the text.
    void Setup(const std::string& text);
    void SetActive(bool active) { Owner().SetActive(active); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> highlightText;
    Engine::Ref<Engine::Entity> highlightMovingArrow;
};

/// What somebody says about the thing that it points at.
class OnboardingBubble final : public Engine::Component {
public:
    void Setup(const std::string& titleKey, const std::string& messageKey);
    void SetActive(bool active) { Owner().SetActive(active); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> bubbleTitle, bubbleMessage;
};

/// One of the dots that tell how far a dialogue has come.
class DialogProgressButton final : public Engine::Component {
public:
    void SetProgressIconEnable(bool enable) { progressIcon->SetAlpha(enable ? 1 : 0.15f); }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> progressIcon;
};

}  // namespace Stratolance

#pragma once

#include <functional>
#include <string>

#include "ui/framework/ViewController.h"

namespace Stratolance {

enum class GenericPopupButtonColor { Original, White, Green, Yellow, Red };
/// Returns the name of the button style with this colour.
const char* ControlStyleOf(GenericPopupButtonColor color);

struct GenericPopupStyle {
    /// If empty, the title row is hidden.
    std::string title;
    std::string text;
};

struct GenericPopupButtonData {
    GenericPopupButtonColor buttonColor = GenericPopupButtonColor::Original;
    std::string text;
    /// May be empty. On a popup that can be closed, every button also closes it.
    std::function<void()> action;
};

/// The standard popup for confirmations, notices and errors. All texts must already be localized. Call one of the first
/// three functions once, then present the popup.
///
/// If closeAction isn't empty, the player can close the popup. The close button and a touch outside call closeAction;
/// the back key closes the popup without calling it. Pressing any other button closes the popup, too. If closeAction is
/// empty, the popup stays open until its owner dismisses it, and its buttons can be pressed repeatedly.
///
///     popup->SetupTwoButtons({"LEAVE CLAN", "Are you sure?"}, {GenericPopupButtonColor::White, "CANCEL"},
///                            {GenericPopupButtonColor::Red, "LEAVE", [this] { Leave(); }}, [] {});
class IGenericPopupViewController : public ViewController {
public:
    virtual void SetupNoButton(const GenericPopupStyle& style, std::function<void()> closeAction) = 0;
    /// If showGameplayControllerButtons is true, the buttons show which gamepad buttons press them. Used in matches.
    virtual void SetupSingleButton(const GenericPopupStyle& style, const GenericPopupButtonData& button,
                                   std::function<void()> closeAction, bool showGameplayControllerButtons = false) = 0;
    virtual void SetupTwoButtons(const GenericPopupStyle& style, const GenericPopupButtonData& left,
                                 const GenericPopupButtonData& right, std::function<void()> closeAction,
                                 bool showGameplayControllerButtons = false) = 0;
    /// Changes the text. Works while the popup is shown, too.
    virtual void UpdateText(const std::string& text) = 0;
};

}  // namespace Stratolance

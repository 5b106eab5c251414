#pragma once

#include <functional>
#include <string>

#include "ui/framework/ViewController.h"

namespace Stratolance {

enum class GenericPopupButtonColor { Original, White, Green, Yellow, Red };
/// For a button of that colour.
const char* ControlStyleOf(GenericPopupButtonColor color);

struct GenericPopupStyle {
    /// Without one the title's row is hidden.
    std::string title;
    std::string text;
};

struct GenericPopupButtonData {
    GenericPopupButtonColor buttonColor = GenericPopupButtonColor::Original;
    std::string text;
    /// May be empty: on a popup that can be closed, every button closes it anyway.
    std::function<void()> action;
};

/// The dialog for all confirmations, notices and errors, with texts that are ready to be shown. It is set up once, by
/// one of the first three, and then presented.
///
/// With a close action the player can close it, by its close button, by a touch beside it and by the back key, which
/// runs no action; and it closes after the first thing that was pressed. Without one it stays, and its buttons can be
/// pressed again, until its owner dismisses it.
///
///     popup->SetupTwoButtons({"LEAVE CLAN", "Are you sure?"}, {GenericPopupButtonColor::White, "CANCEL"},
///                            {GenericPopupButtonColor::Red, "LEAVE", [this] { Leave(); }}, [] {});
class IGenericPopupViewController : public ViewController {
public:
    virtual void SetupNoButton(const GenericPopupStyle& style, std::function<void()> closeAction) = 0;
    /// showGameplayControllerButtons: its buttons show which button of a gamepad presses them. For matches.
    virtual void SetupSingleButton(const GenericPopupStyle& style, const GenericPopupButtonData& button,
                                   std::function<void()> closeAction, bool showGameplayControllerButtons = false) = 0;
    virtual void SetupTwoButtons(const GenericPopupStyle& style, const GenericPopupButtonData& left,
                                 const GenericPopupButtonData& right, std::function<void()> closeAction,
                                 bool showGameplayControllerButtons = false) = 0;
    /// One more, small button, which leads to the settings.
    virtual void SetupSettingsButton(std::function<void()> action) = 0;
    /// Also while it is shown.
    virtual void UpdateText(const std::string& text) = 0;
};

}  // namespace Stratolance

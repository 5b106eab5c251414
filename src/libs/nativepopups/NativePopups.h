#pragma once

#include <functional>
#include <string>

namespace Dravo {

// What the player answered; Back when he dismissed the dialog.
enum class NativeMessageResponse { Ok, Back };
enum class NativeDialogResponse { No, Yes, Back };
enum class NativeRateResponse { No, Yes, Neutral, Back };

/// Dialogs of the device itself, for when the game's own interface can't be trusted. They appear in the next frame. The
/// callbacks may be empty, and come on whatever thread the device answers on.
class NativePopups {
public:
    static void ShowMessage(const std::string& title, const std::string& message, const std::string& okButton = "Ok",
                            std::function<void(NativeMessageResponse)> closeCallback = {});
    static void ShowDialog(const std::string& title, const std::string& message, const std::string& yesButton,
                           const std::string& noButton, std::function<void(NativeDialogResponse)> closeCallback = {});
    static void ShowRate(const std::string& title, const std::string& message, const std::string& yesButton,
                         const std::string& noButton, const std::string& neutralButton,
                         std::function<void(NativeRateResponse)> closeCallback = {});
};

}  // namespace Dravo

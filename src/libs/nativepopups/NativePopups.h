#pragma once

#include <functional>
#include <string>

namespace Dravo {

// The player's answer. Back means that they closed the dialog without choosing a button.
enum class NativeMessageResponse { Ok, Back };
enum class NativeDialogResponse { No, Yes, Back };
enum class NativeRateResponse { No, Yes, Neutral, Back };

/// Shows dialogs of the device, for cases in which the game's own UI may not work. They appear in the next frame.
/// Callbacks may be empty and can be called on any thread.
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

/*
 * Gathers references to the widgets of one view and fills them with sample content. Show does the
 * whole job: it registers the type, has MakeView build the view, sets texts, options and values,
 * and finally activates the entity.
 */
#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/ScrollArea.h"

/// A view with one of every widget. Used by tests, benchmarks and screenshots.
class WidgetGallery final : public Engine::Component {
public:
    Engine::Ref<Engine::Text> titleText, messageText, rankNameText;
    Engine::Ref<Engine::Button> closeButton, startButton, cancelButton, disabledButton;
    Engine::Ref<Engine::Text> startButtonText;
    Engine::Ref<Engine::Toggle> musicToggle, vibrationToggle;
    Engine::Ref<Engine::Slider> volumeSlider, progressBar;
    Engine::Ref<Engine::Dropdown> regionDropdown;
    Engine::Ref<Engine::InputField> nameInput;
    Engine::Ref<Engine::Image> rankImage;
    Engine::Ref<Engine::Entity> rankContainer;
    std::vector<Engine::Ref<Engine::Toggle>> tabs;

    // The class sets its references nowhere else, so a new widget needs an entry here besides its
    // field.
    void Describe(Engine::Fields& fields) override {
        fields("titleText", titleText)("messageText", messageText)("closeButton", closeButton);
        fields("rankContainer", rankContainer)("rankImage", rankImage)("rankNameText", rankNameText)("tabs", tabs);
        fields("musicToggle", musicToggle)("vibrationToggle", vibrationToggle)("volumeSlider", volumeSlider);
        fields("progressBar", progressBar)("regionDropdown", regionDropdown)("nameInput", nameInput);
        fields("startButton", startButton)("startButtonText", startButtonText)("cancelButton", cancelButton);
        fields("disabledButton", disabledButton);
    }

    /// Creates the gallery with content in every widget, and shows it.
    static WidgetGallery& Show() {
        // Being static, the registration happens on the first call only, and before MakeView needs
        // the type. Later calls create further galleries without registering again.
        static const Engine::RegisterComponents<WidgetGallery> registered;
        auto& gallery = Engine::MakeView<WidgetGallery>();
        gallery.messageText->SetText(
            "Your squadron takes off in <color=#FFC23D>12 s</color>. Choose a region and "
            "check the controls before the match begins.");
        gallery.regionDropdown->SetOptions({"Europe", "North America", "South America", "Asia"});
        gallery.volumeSlider->SetValue(0.7f);
        gallery.progressBar->SetValue(0.4f);
        gallery.musicToggle->SetIsOn(true);
        gallery.disabledButton->SetInteractable(false);
        // Comes last, so that the widgets have their content before the gallery is switched on.
        gallery.Owner().SetActive(true);
        return gallery;
    }
};

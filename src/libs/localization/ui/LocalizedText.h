#pragma once

#include "engine/world/Component.h"
#include "libs/localization/LocalizationManager.h"

namespace Dravo {

/// Shows a localized text in the text widget on the same entity. In content files:
///     {"type": "LocalizedText", "key": "settings", "preprocess": "AllUpperCase"}
class LocalizedText : public Engine::Component, public ILocalizedText {
public:
    /// Appends to the existing parameters.
    void SetParameters(const std::vector<std::string>& more);
    void UpdateTextContent();

    void OnEnable() override { UpdateTextContent(); }
    void OnStart() override { UpdateTextContent(); }
    void OnMessage(std::string_view name, const Engine::Json& argument) override;
    void Describe(Engine::Fields& fields) override {
        fields("key", key)("preprocess", preprocess)("parameters", parameters);
    }

private:
    std::string key;
    LocalizationPreprocess preprocess = LocalizationPreprocess::None;
    std::vector<std::string> parameters;
};

}  // namespace Dravo

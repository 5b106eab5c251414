/*
 * Converts between text and the typed values that criteria compare.
 */
#include "platform/services/remoteactions/CriteriaField.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"

namespace Harrowen::Platform::RemoteActions {

CriteriaField CriteriaField::Of(const std::string& text) {
    const std::string word = Engine::ToLower(Engine::Trim(text));
    // Case and outer spaces don't matter here, so " TRUE " becomes a boolean.
    if (word == "true" || word == "false") return {word == "true"};
    if (const auto number = Engine::ParseNumber(text)) return {*number};
    // Anything else stays text, with its original case and spaces.
    return {text};
}

std::string CriteriaField::ToString() const {
    if (auto* text = std::get_if<std::string>(&Value)) return *text;
    if (auto* number = std::get_if<double>(&Value)) return Engine::Format("{0}", *number);
    if (auto* truth = std::get_if<bool>(&Value)) return *truth ? "True" : "False";
    // A field without a value gives an empty text.
    return {};
}

}  // namespace Harrowen::Platform::RemoteActions

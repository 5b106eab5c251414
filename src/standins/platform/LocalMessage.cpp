/*
 * Answers GET config with the text of a file, read again for each request, or with an empty object
 * if nothing is left after trimming.
 */
#include "standins/platform/LocalMessage.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace Stratolance {

std::optional<Engine::HttpAnswer> LocalMessage::Answer(const ServiceCall& call) {
    if (!call.Is("GET config")) return std::nullopt;
    const std::string content = Engine::Replace(Engine::ReadFile(file).value_or(""), "\uFEFF", "");
    const std::string text = Engine::ValidUtf8(Engine::Trim(content));
    if (text.empty()) return Reply(Engine::Json::object());
    const size_t end = text.find('\n');
    // A single line becomes the message, without a title. "Hello\nWelcome back" gives the title
    // "Hello" and the message "Welcome back".
    const std::string title = end == text.npos ? "" : Engine::Trim(text.substr(0, end));
    const std::string message = end == text.npos ? text : Engine::Trim(text.substr(end));
    return Reply(
        {{"DravoPanicMessage", {{"Enabled", true}, {"Title", title}, {"Message", message}, {"PositiveButton", "OK"}}}});
}

}  // namespace Stratolance

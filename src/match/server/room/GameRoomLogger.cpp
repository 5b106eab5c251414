/*
 * Writes log messages to standard output, one line each. Write appends the exception's text, if
 * there is one, and has AsOneLine escape the whole before it adds the line break.
 */
#include "match/server/room/GameRoomLogger.h"

#include "engine/base/LogOutput.h"

namespace Stratolance::Match {
namespace {
/// Escapes control characters: text from players must not start new lines or control the terminal.
std::string AsOneLine(std::string_view text) {
    std::string line;
    for (char c : text) {
        if (c == '\n') {
            line += "\\n";
        } else if (c == '\r') {
            // Tabs stay as they are. Where char is signed, the bytes of UTF-8 sequences are
            // negative; the check for c >= 0 lets them through unchanged. Byte 27 becomes \x1b.
            line += "\\r";
        } else if ((c >= 0 && c < ' ' && c != '\t') || c == 127) {
            line += fmt::format("\\x{:02x}", c);
        } else {
            line += c;
        }
    }
    return line;
}
}  // namespace

std::shared_ptr<Harrowen::Logging::ILogger> GameRoomLogger::WithFields(const Engine::Json&) {
    return std::make_shared<GameRoomLogger>();
}

void GameRoomLogger::Write(Harrowen::Logging::LogLevel, const std::string& message, const std::string& exception) {
    Engine::LogOutput::StandardOutput().Write(
        AsOneLine(exception.empty() ? message : message + ". Exception: " + exception) + "\n");
}

}  // namespace Stratolance::Match

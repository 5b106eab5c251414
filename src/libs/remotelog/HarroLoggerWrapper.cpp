#include "libs/remotelog/HarroLoggerWrapper.h"

namespace Dravo {

std::shared_ptr<Harrowen::Logging::ILogger> HarroLoggerWrapper::WithFields(const Engine::Json& fields) {
    std::vector<std::string> tags;
    for (const auto& [key, value] : fields.items()) {
        tags.push_back(key + ":" + (value.is_string() ? value.get<std::string>() : Engine::JsonText(value)));
    }
    return std::make_shared<HarroLoggerWrapper>(logger.WithTags(tags));
}

void HarroLoggerWrapper::Write(Harrowen::Logging::LogLevel level, const std::string& message,
                               const std::string& exception) {
    using Harrowen::Logging::LogLevel;
    if (!exception.empty()) return logger.LogException(message + "\n" + exception);
    if (level >= LogLevel::Error) return logger.LogError(message);
    level == LogLevel::Warning ? logger.LogWarning(message) : logger.LogInfo(message);
}

}  // namespace Dravo

#pragma once

#include <memory>

#include <gtest/gtest.h>

#include "libs/logging/Logger.h"

namespace Support {

/// Lets a test fail when the world logs an error. Use it for errors that have no visible effect.
class ErrorsFail : public Harrowen::Logging::ILogger, public std::enable_shared_from_this<ErrorsFail> {
public:
    /// Starts watching the current world.
    static void Begin() { Harrowen::Logging::Logger::SetLogger(std::make_shared<ErrorsFail>()); }

    std::shared_ptr<ILogger> WithFields(const Engine::Json&) override { return shared_from_this(); }

protected:
    void Write(Harrowen::Logging::LogLevel level, const std::string& message, const std::string& exception) override {
        if (level >= Harrowen::Logging::LogLevel::Error) ADD_FAILURE() << message << " " << exception;
    }
};

}  // namespace Support

#pragma once

#include <exception>
#include <string>
#include <typeinfo>

namespace Engine {

/// "Stratolance::AudioManager"
std::string FullTypeName(const std::type_info& type);
/// "AudioManager"
std::string TypeName(const std::type_info& type);

/// "std::runtime_error: no such file"
std::string ExceptionText(const std::exception& error);
/// The same for the exception in flight, of any kind; for catch blocks.
std::string CurrentExceptionText();

}  // namespace Engine

#pragma once

#include <exception>
#include <string>
#include <typeinfo>

namespace Engine {

/// Returns a name such as "Stratolance::AudioManager".
std::string FullTypeName(const std::type_info& type);
/// Returns a name without namespaces, such as "AudioManager".
std::string TypeName(const std::type_info& type);

/// Returns a text such as "std::runtime_error: no such file".
std::string ExceptionText(const std::exception& error);
/// Returns ExceptionText for the exception that is being handled. Call it only from a catch block.
std::string CurrentExceptionText();

}  // namespace Engine

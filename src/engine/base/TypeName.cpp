/*
 * Turns type information and exceptions into readable text by way of the C++ ABI's demangler; the
 * exception texts build on FullTypeName.
 */
#include "engine/base/TypeName.h"

#include <cstdlib>
#include <memory>

#include <cxxabi.h>

namespace Engine {

std::string FullTypeName(const std::type_info& type) {
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    return full ? full.get() : type.name();
}

std::string TypeName(const std::type_info& type) {
    std::string name = FullTypeName(type);
    // Searching backwards from the first '<' leaves template arguments alone:
    // "std::vector<Engine::World>" becomes "vector<Engine::World>".
    size_t colon = name.rfind("::", name.find('<'));
    return colon == name.npos ? name : name.substr(colon + 2);
}

std::string ExceptionText(const std::exception& error) {
    return FullTypeName(typeid(error)) + ": " + error.what();
}

std::string CurrentExceptionText() {
    try {
        // Rethrows to recover the type. With no exception being handled, this would end the
        // program.
        throw;
    } catch (const std::exception& error) {
        return ExceptionText(error);
    } catch (...) {
        return "unknown exception";
    }
}

}  // namespace Engine

#pragma once

namespace Engine {

/// A function that LogCurrentException calls for every exception that it logs, on the same thread. The hook can read
/// the exception with std::current_exception.
using ExceptionHook = void (*)();
/// Registers a hook for the whole program. Does nothing if it is registered already. Throws std::length_error if four
/// other hooks are registered.
void AddExceptionHook(ExceptionHook hook);

}  // namespace Engine

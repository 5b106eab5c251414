#pragma once

namespace Engine {

/// Told of every exception that LogCurrentException logs, on the thread that does, while it is still the current one.
/// For the whole program, once however often it is added.
using ExceptionHook = void (*)();
void AddExceptionHook(ExceptionHook hook);

}  // namespace Engine

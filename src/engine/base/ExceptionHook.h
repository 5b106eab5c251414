#pragma once

namespace Engine {

/// Told of every exception that LogCurrentException logs, on the thread that does. One for the whole program; null:
/// none.
using ExceptionHook = void (*)();
void SetExceptionHook(ExceptionHook hook);

}  // namespace Engine

#pragma once

#include "engine/world/Task.h"
#include "platform/api/Result.h"
#include "platform/more/chat/ChatException.h"

/// What both chat clients do with their requests.
namespace Harrowen::Platform::ChatRequests {

template <class T = void>
Result<T> Fail(ChatErrorType type, const std::string& message, std::exception_ptr inner, ChatException::Facts facts) {
    return Result<T>::Error(std::make_exception_ptr(ChatException(type, message, std::move(inner), std::move(facts))));
}

/// With a scheme, if it has none.
std::string EnsureHttps(const std::string& url);

/// What a player's account at the chat has: "register", "authorize" or "unauthorize".
std::string PlayerUrl(const std::string& base, const std::string& gameId, const std::string& playerId,
                      std::string_view action);

/// The task's result, unless the token ends the wait with TaskCancelled. What is under way goes on then.
template <class T>
Engine::Task<T> UnlessCancelled(Engine::Task<T> task, Engine::CancelToken token) {
    const Engine::TaskSource<> ended;
    token.OnCancel([ended] { ended.Cancel(); });
    task.Then([ended] { ended.Complete(); });
    co_await ended.GetTask();
    co_return task.Result();
}

}  // namespace Harrowen::Platform::ChatRequests

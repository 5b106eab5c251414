#pragma once

#include "engine/world/Task.h"
#include "platform/api/Result.h"
#include "platform/more/chat/ChatException.h"

/// Helpers for the requests of both chat clients.
namespace Harrowen::Platform::ChatRequests {

template <class T = void>
Result<T> Fail(ChatErrorType type, const std::string& message, std::exception_ptr inner, ChatException::Facts facts) {
    return Result<T>::Error(std::make_exception_ptr(ChatException(type, message, std::move(inner), std::move(facts))));
}

/// Adds "https://" if the URL has no scheme.
std::string EnsureHttps(const std::string& url);

/// URL for managing a player's access to the chat. The action is "register", "authorize" or "unauthorize".
std::string PlayerUrl(const std::string& base, const std::string& gameId, const std::string& playerId,
                      std::string_view action);

/// Returns the task's result, or throws TaskCancelled if the token is cancelled first. The task itself continues in
/// that case.
template <class T>
Engine::Task<T> UnlessCancelled(Engine::Task<T> task, Engine::CancelToken token) {
    const Engine::TaskSource<> ended;
    token.OnCancel([ended] { ended.Cancel(); });
    task.Then([ended] { ended.Complete(); });
    co_await ended.GetTask();
    co_return task.Result();
}

}  // namespace Harrowen::Platform::ChatRequests

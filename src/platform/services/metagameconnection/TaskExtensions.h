#pragma once

#include "platform/services/metagameconnection/IMetagameClient.h"

namespace Harrowen::MetagameBase {

/// Passes the result of a task to one of two callbacks, in a later frame. Either may be empty. If the task throws, the
/// exception is logged and no callback runs.
template <class Reply>
void ToCallbacks(const Engine::Task<MetagameReply<Reply>>& task, std::function<void(const Reply&)> success,
                 std::function<void(const MetagameError&)> failure) {
    task.Then([task, success = std::move(success), failure = std::move(failure)] {
        const MetagameReply<Reply>& reply = task.Result();
        if (reply.error && failure) failure(*reply.error);
        if (!reply.error && success) success(*reply);
    });
}
/// Like the function above, for tasks that return only an error.
inline void ToCallbacks(const Engine::Task<std::optional<MetagameError>>& task, std::function<void()> success,
                        std::function<void(const MetagameError&)> failure) {
    task.Then([task, success = std::move(success), failure = std::move(failure)] {
        const std::optional<MetagameError>& error = task.Result();
        if (error && failure) failure(*error);
        if (!error && success) success();
    });
}

}  // namespace Harrowen::MetagameBase

#pragma once

#include "platform/core/account/PlatformAccountManager.h"

namespace Harrowen::Platform {

/// Completes when the platform account is logged in, or immediately if it already is. Await it before requests that
/// need the player.
inline Engine::Task<> WhenAuthenticated(PlatformAccountManager& accounts) {
    if (accounts.Status() == AuthenticationStatus::Authenticated) co_return;
    const Engine::TaskSource<> login;
    const Engine::Subscription heard = accounts.OnAuthenticated().Subscribe([login] { login.Complete(); });
    co_await login.GetTask();
}

}  // namespace Harrowen::Platform

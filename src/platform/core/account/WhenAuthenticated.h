#pragma once

#include "platform/core/account/PlatformAccountManager.h"

namespace Harrowen::Platform {

/// Completes with the first login of the platform account, or at once after it: services whose requests need the player
/// let them wait for it.
inline Engine::Task<> WhenAuthenticated(PlatformAccountManager& accounts) {
    if (accounts.Status() == AuthenticationStatus::Authenticated) co_return;
    const Engine::TaskSource<> login;
    const Engine::Subscription heard = accounts.OnAuthenticated().Subscribe([login] { login.Complete(); });
    co_await login.GetTask();
}

}  // namespace Harrowen::Platform

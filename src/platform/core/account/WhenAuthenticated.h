#pragma once

#include "platform/core/account/PlatformAccountManager.h"

namespace Harrowen::Platform {

/// Completes when the platform account is logged in, or immediately if it already is. Await it before requests that
/// need the player. Also completes when the platform is destroyed, so that waiting requests fail instead of never
/// ending.
inline Engine::Task<> WhenAuthenticated(PlatformAccountManager& accounts) {
    if (accounts.Status() == AuthenticationStatus::Authenticated) co_return;
    const Engine::TaskSource<> login;
    const auto complete = [login] { login.Complete(); };
    const Engine::Subscription heard = accounts.OnAuthenticated().Subscribe(complete);
    const Engine::Subscription ended = accounts.OnEnded().Subscribe(complete);
    co_await login.GetTask();
}

/// Calls `start` after each login, and when the logged-in player has recovered another account. For services that keep
/// data of the player.
inline void AtEachPlayer(PlatformAccountManager& accounts, Engine::Subscriptions& subscriptions,
                         const std::function<void()>& start) {
    subscriptions += accounts.OnAuthenticated().Subscribe(start);
    subscriptions += accounts.OnCurrentPlayerAccountUpdated().Subscribe([&accounts, start](const PlayerAccount&) {
        if (accounts.Status() == AuthenticationStatus::Authenticated) start();
    });
    // An earlier observer of the same event may destroy `accounts`.
    subscriptions += accounts.OnEnded().Subscribe([&subscriptions] { subscriptions.End(); });
}

}  // namespace Harrowen::Platform

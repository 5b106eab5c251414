#include "platform/core/account/recovery/providers/SimpleProviders.h"

#include "engine/base/EnumNames.h"
#include "engine/base/TypeName.h"

namespace Harrowen::Platform {
namespace {
constexpr const char* NotAvailableHere = "Not available for the current platform";
}

UnavailableProvider::UnavailableProvider(ProviderType type, const PlatformLogger& parent,
                                         const std::string& additionalErrorLogMessage)
    : ILoginProvider(type),
      logger(parent.Extend("[" + std::string(Engine::EnumName(type)) + "]")),
      errorMessage(NotAvailableHere + (additionalErrorLogMessage.empty() ? "" : ": " + additionalErrorLogMessage)) {}

bool UnavailableProvider::Refuse() const {
    logger.LogError(errorMessage);
    return false;
}

Engine::Task<ProviderLogin> UnavailableProvider::Login() {
    Refuse();
    co_return ProviderLogin{{}, NotAvailableHere};
}

std::unique_ptr<ILoginProvider> FixedProvider::DeviceIdProvider(const std::string& deviceId) {
    return std::make_unique<FixedProvider>(ProviderType::DeviceId, PlayerInfoFromProvider{deviceId, "dummy", {}});
}

Engine::Task<ProviderLogin> FixedProvider::Login() {
    isLogged = true;
    co_return ProviderLogin{known, {}};
}

bool FixedProvider::Logout() {
    isLogged = false;
    return true;
}

DummyProvider::DummyProvider(Ask ask, FilePersistency file)
    : ILoginProvider(ProviderType::Dummy), ask(std::move(ask)), persistency(std::move(file)) {
    try {
        boundAccount = persistency.Read<PlayerInfoFromProvider>();
    } catch (const std::exception& error) {
        Engine::Log(Engine::LogLevel::Warning,
                    "The tester's stored login can't be read: " + Engine::ExceptionText(error));
    }
}

Engine::Task<ProviderLogin> DummyProvider::Login() {
    if (boundAccount) co_return ProviderLogin{boundAccount, {}};
    if (!ask) co_return ProviderLogin{{}, NotAvailableHere};
    waitingLogin = true;
    ProviderLogin login = co_await ask();
    waitingLogin = false;
    boundAccount = login.player;
    if (boundAccount) persistency.Write(*boundAccount);
    co_return login;
}

bool DummyProvider::Logout() {
    persistency.Delete();
    boundAccount.reset();
    return true;
}

}  // namespace Harrowen::Platform

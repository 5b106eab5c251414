#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <variant>

namespace Harrowen::Platform {

/// Error of an account operation. Code is the HTTP status, or 400 if the error occurred on this device.
struct PlatformAccountError {
    int Code = 0;
    std::string Message;
};

/// Result of an account operation: its value, or the error.
template <class T>
using AccountReply = std::variant<T, PlatformAccountError>;

enum class AccountAssociationErrorType {
    LoginWithProviderFailed = 0,
    InternalError = 1,
    ProviderAlreadyAssociatedWithAnotherAccount = 2
};
enum class AccountRecoveryErrorType { NoAccountFound = 0, LoginWithProviderFailed = 1, InternalError = 2 };
enum class AccountDisassociationErrorType { InternalError = 0 };

struct AccountAssociationError {
    AccountAssociationErrorType ErrorType = AccountAssociationErrorType::InternalError;
    std::string Message;
    /// Set only for ProviderAlreadyAssociatedWithAnotherAccount.
    std::string AlreadyAssociatedAccountId;
};
struct AccountRecoveryError {
    AccountRecoveryErrorType ErrorType = AccountRecoveryErrorType::InternalError;
    std::string Message;
};
struct AccountDisassociationError {
    AccountDisassociationErrorType ErrorType = AccountDisassociationErrorType::InternalError;
    std::string Message;
};
struct ProviderAssociationLoadError {
    std::string Message;
};

/// The reason why the account wasn't linked to Google Play Games automatically. Exactly one of the two errors is set.
class AutoAssociationException : public std::runtime_error {
public:
    AutoAssociationException(const std::string& message, PlatformAccountError error)
        : std::runtime_error(message), LoginError(std::move(error)) {}
    AutoAssociationException(const std::string& message, AccountAssociationError error)
        : std::runtime_error(message), AssociationError(std::move(error)) {}

    std::optional<PlatformAccountError> LoginError;
    std::optional<AccountAssociationError> AssociationError;
};

/// Converts error types to the status codes that metrics use.
struct AccountErrorTypes {
    static int ToStatusCode(AccountAssociationErrorType type) {
        constexpr int codes[] = {1102, 1101, 1103};
        return unsigned(type) < 3 ? codes[int(type)] : -1;
    }
    static int ToStatusCode(AccountRecoveryErrorType type) { return unsigned(type) < 3 ? 1003 - int(type) : -1; }
};

}  // namespace Harrowen::Platform

#pragma once

#include <exception>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/base/Format.h"

namespace Harrowen::Platform {

/// Outcome of an operation that returns a T. After a failure, Value() is a default T, and Exception() may be null.
template <class T = void>
class Result;

template <>
class Result<void> {
public:
    /// Creates a success.
    Result() = default;
    static Result Success() { return {}; }
    static Result Error(std::exception_ptr exception) {
        Result result;
        result.failed = true;
        result.failure = std::move(exception);
        return result;
    }

    bool IsSuccessful() const { return !failed; }
    const std::exception_ptr& Exception() const { return failure; }

    /// Calls one of the two functions before it returns.
    template <class OnSuccess, class OnFailure>
    void Match(OnSuccess&& onSuccess, OnFailure&& onFailure) const {
        if (failed)
            onFailure(failure);
        else
            onSuccess();
    }
    template <class OnSuccess>
    void IfSuccess(OnSuccess&& onSuccess) const {
        if (!failed) onSuccess();
    }
    template <class OnError>
    void IfError(OnError&& onError) const {
        if (failed) onError(failure);
    }

    std::string ToString() const;
    /// Returns the text of a result that holds a value.
    std::string ToString(const std::string& value) const;

private:
    std::string ExceptionText() const;

    bool failed = false;
    std::exception_ptr failure;
};

template <class T>
class Result {
public:
    Result() = default;
    static Result Success(T value) {
        Result result;
        result.held = std::move(value);
        return result;
    }
    static Result Error(std::exception_ptr exception) {
        Result result;
        result.outcome = Result<>::Error(std::move(exception));
        return result;
    }

    bool IsSuccessful() const { return outcome.IsSuccessful(); }
    const std::exception_ptr& Exception() const { return outcome.Exception(); }
    const T& Value() const { return held; }

    template <class OnSuccess, class OnFailure>
    void Match(OnSuccess&& onSuccess, OnFailure&& onFailure) const {
        outcome.Match([&] { onSuccess(held); }, onFailure);
    }
    template <class OnSuccess>
    void IfSuccess(OnSuccess&& onSuccess) const {
        if (IsSuccessful()) onSuccess(held);
    }
    template <class OnError>
    void IfError(OnError&& onError) const {
        outcome.IfError(onError);
    }

    /// Only for numbers, text, and types that have a ToString function.
    std::string ToString() const {
        if constexpr (std::is_arithmetic_v<T>) {
            return outcome.ToString(Engine::FormatValue(held).ToString());
        } else if (!IsSuccessful()) {
            return outcome.ToString("null");
        } else if constexpr (std::is_convertible_v<T, std::string>) {
            return outcome.ToString(held);
        } else {
            return outcome.ToString(held.ToString());
        }
    }

private:
    Result<> outcome;
    T held{};
};

/// Returns the failure of a call to a service whose platform was destroyed.
template <class T = void>
Result<T> PlatformHasEnded() {
    return Result<T>::Error(std::make_exception_ptr(std::runtime_error("The platform has ended")));
}

}  // namespace Harrowen::Platform

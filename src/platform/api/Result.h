#pragma once

#include <exception>
#include <string>
#include <utility>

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

    std::string ToString() const;

private:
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

private:
    Result<> outcome;
    T held{};
};

}  // namespace Harrowen::Platform

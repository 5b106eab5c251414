/*
 * Checks that a Result runs one handler per outcome, through Match or through IfSuccess and
 * IfError, and that results and errors print the exact text given here. The tests build results
 * with Success, Error or the default constructor and compare strings, so a changed comma or brace
 * in a ToString fails them.
 */
#include "platform/api/Result.h"

#include <stdexcept>

#include <gtest/gtest.h>

#include "platform/api/Error.h"

using namespace Harrowen::Platform;

TEST(PlatformResult, CallsEitherTheSuccessOrTheFailureHandler) {
    auto failure = std::make_exception_ptr(std::runtime_error("no answer"));
    auto outcome = [](const Result<int>& result) {
        std::string ran;
        // Both handlers append to the same string, so a Match that ran both would show up as
        // joined text instead of passing unnoticed.
        result.Match([&](int value) { ran += "value " + std::to_string(value); },
                     [&](const std::exception_ptr& exception) { ran += exception ? "failure" : "unknown failure"; });
        return ran;
    };
    // A default-constructed result counts as a success that holds a value-initialised int, hence
    // 0.
    EXPECT_EQ(outcome({}), "value 0");
    EXPECT_EQ(outcome(Result<int>::Success(7)), "value 7");
    EXPECT_EQ(outcome(Result<int>::Error(failure)), "failure");
    // A null exception still makes a failure, so the outcome can't be derived from whether an
    // exception is set.
    EXPECT_EQ(outcome(Result<int>::Error(nullptr)), "unknown failure");
    EXPECT_EQ(Result<int>::Error(failure).Value(), 0);
    EXPECT_EQ(Result<>().ToString(), "Result: IsSuccessful=True Exception=null");
    EXPECT_EQ(Result<>::Error(failure).ToString(),
              "Result: IsSuccessful=False Exception=std::runtime_error: no answer");
}

TEST(PlatformResult, CallsAHandlerOnlyForItsOutcome) {
    // Takes a factory for the success handler, because that handler must write to the local string
    // and has no parameter for Result<> but an int for Result<int>.
    const auto ran = [](const auto& result, const auto& onSuccess) {
        std::string called;
        result.IfSuccess(onSuccess(called));
        result.IfError([&](const std::exception_ptr&) { called += "error"; });
        return called;
    };
    const auto plain = [](std::string& called) { return [&] { called += "success"; }; };
    const auto valued = [](std::string& called) { return [&](int value) { called += std::to_string(value); }; };
    EXPECT_EQ(ran(Result<>::Success(), plain), "success");
    EXPECT_EQ(ran(Result<>::Error(nullptr), plain), "error");
    EXPECT_EQ(ran(Result<int>::Success(7), valued), "7");
    EXPECT_EQ(ran(Result<int>::Error(nullptr), valued), "error");
}

TEST(PlatformResult, DescribesItsValue) {
    const auto failure = std::make_exception_ptr(std::runtime_error("no answer"));
    EXPECT_EQ(Result<int>::Success(7).ToString(), "Result: IsSuccessful=True, Exception={ null }, Value={ 7 }");
    EXPECT_EQ(Result<std::string>::Success("ok").ToString(),
              "Result: IsSuccessful=True, Exception={ null }, Value={ ok }");
    EXPECT_EQ(Result<Utilities::Error>::Error(failure).ToString(),
              "Result: IsSuccessful=False, Exception={ std::runtime_error: no answer }, Value={ null }");
}

TEST(PlatformError, DescribesItsCauseAndComparesByType) {
    const Utilities::Error notFound{"ProductNotFound", "Product was not found", {}};
    // The metadata goes into the returned error only: notFound still prints without it below, and
    // the two stay equal because the comparison ignores it.
    const Utilities::Error occurrence = notFound.WithMetadata({{"sku", "gems_100"}});
    EXPECT_EQ(occurrence.ToString(), "Error: [ProductNotFound] Product was not found\n- sku: gems_100");
    EXPECT_EQ(notFound.ToString(), "Error: [ProductNotFound] Product was not found");
    EXPECT_EQ(occurrence, notFound);
}

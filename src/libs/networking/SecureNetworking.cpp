/*
 * Builds web requests from an address, a path, login data and parameters, and reports the outcome
 * to a callback. Get and Post both go through Send, where CreateRequest checks the input and
 * throws if it can't be used. A valid request goes on to GetResponse, an invalid one is logged and
 * ends in ReportNothing, so that the caller learns of both in the same way.
 */
#include "libs/networking/SecureNetworking.h"

#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/WebAddress.h"
#include "engine/net/WebRequest.h"

namespace Harrowen {
namespace {

using Values = SecureNetworking::Values;

// Puts exactly one slash between the two parts, so "api" and "/list" become "api/list". Parameters
// with an empty value are left out.
std::string AddressOf(std::string url, std::string path, const std::optional<Values>& query) {
    if (!url.ends_with('/')) url += '/';
    if (path.starts_with('/')) path = Engine::Trim(path, "/");
    url += path;
    if (!query) return url;
    std::vector<std::string> pairs;
    for (auto& [name, value] : *query) {
        if (!value.empty()) pairs.push_back(Engine::EscapeUrl(name) + "=" + Engine::EscapeUrl(value));
    }
    return url + "?" + Engine::Join(pairs, "&");
}

Engine::WebRequest CreateRequest(const std::string& url, const std::string& path, const char* method,
                                 const std::string& login, const std::string& password, std::string content,
                                 const std::optional<Values>& query, const Values& headers) {
    Engine::WebRequest request{.url = AddressOf(url, path, query),
                               .method = method,
                               .body = std::move(content),
                               .timeout = Engine::TimeSpan::FromSeconds(30)};
    const bool hasHost = !url.ends_with("://");  // otherwise, the path would take its place
    if (!Engine::IsWebAddress(url) || !hasHost) throw std::invalid_argument("\"" + url + "\" is no web address");
    request.headers.emplace_back("Content-Type", "application/json; charset=UTF-8");
    // Without a login or without a password, the request is sent with no Authorization header.
    if (!login.empty() && !password.empty()) {
        // Throws before the header is added, so the credentials don't get into a request for such
        // an address.
        if (!Engine::KeepsSecrets(url)) throw std::invalid_argument("credentials need https");
        request.headers.emplace_back("Authorization", "Basic " + Engine::Base64(login + ":" + password));
    }
    // Added last, so that the caller's values win over the ones set above.
    request.headers.insert(request.headers.end(), headers.begin(), headers.end());
    return request;
}

// Takes its parameters by value because they are still needed after co_await, when the caller's
// variables may be gone.
Engine::Task<> GetResponse(Engine::WebRequest request, SecureNetworking::Callback callback) {
    Engine::WebResponse answer = co_await request.Send();
    if (!callback) co_return;
    SecureNetworking::Response response{answer.status, std::move(answer.body)};
    // An error status such as 404 still counts as a response; only a connection error gives null.
    // The pointer refers to a local variable, so callbacks must copy what they want to keep.
    callback(answer.result == Engine::WebResult::ConnectionError ? nullptr : &response);
}

Engine::Task<> ReportNothing(SecureNetworking::Callback callback) {
    // Without this, the callback would run before Get or Post has returned.
    co_await Engine::Yield();
    if (callback) callback(nullptr);
}

void Send(const std::string& url, const std::string& path, const char* method, const std::string& login,
          const std::string& password, std::string content, SecureNetworking::Callback callback,
          const std::optional<Values>& query, const Values& headers) {
    try {
        // A statement of its own, ahead of the move of `callback`. If it throws, the callback is
        // still intact for ReportNothing.
        auto request = CreateRequest(url, path, method, login, password, std::move(content), query, headers);
        GetResponse(std::move(request), std::move(callback));
    } catch (const std::exception& error) {
        Engine::Log(Engine::LogLevel::Error, std::string("Error trying to create request: ") + error.what());
        ReportNothing(std::move(callback));
    }
}

}  // namespace

std::string SecureNetworking::Response::DataAsText() const {
    return Engine::ValidUtf8(data);
}

void SecureNetworking::Get(const std::string& url, const std::string& path, const std::string& login,
                           const std::string& password, Callback callback, const std::optional<Values>& queryParameters,
                           const Values& headers) {
    Send(url, path, "GET", login, password, {}, std::move(callback), queryParameters, headers);
}

void SecureNetworking::Post(const std::string& url, const std::string& path, const std::string& login,
                            const std::string& password, std::string data, Callback callback,
                            const std::optional<Values>& queryParameters, const Values& headers) {
    Send(url, path, "POST", login, password, std::move(data), std::move(callback), queryParameters, headers);
}

}  // namespace Harrowen

#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Harrowen {

/// Sends requests to the studio's older web services. Login data is only sent over HTTPS or to localhost; other
/// requests with a login fail.
class SecureNetworking {
public:
    struct Response {
        int statusCode = 0;
        std::string data;

        /// True for the status codes 200 to 299 and 304.
        bool IsSuccess() const { return (statusCode >= 200 && statusCode <= 299) || statusCode == 304; }
        /// Replaces bytes that aren't valid UTF-8.
        std::string DataAsText() const;
    };
    /// Always called, in a later frame. The response is null if the request couldn't be sent, or if no complete answer
    /// arrived within 30 seconds.
    using Callback = std::function<void(const Response* response)>;
    /// Names may occur more than once. For headers, the last value is used.
    using Values = std::vector<std::pair<std::string, std::string>>;

    static void Get(const std::string& url, const std::string& path, const std::string& login,
                    const std::string& password, Callback callback,
                    const std::optional<Values>& queryParameters = std::nullopt, const Values& headers = {});
    static void Post(const std::string& url, const std::string& path, const std::string& login,
                     const std::string& password, std::string data, Callback callback,
                     const std::optional<Values>& queryParameters = std::nullopt, const Values& headers = {});
};

}  // namespace Harrowen

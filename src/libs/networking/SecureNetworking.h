#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Harrowen {

/// Requests to the maker's older services. Credentials only ever go out encrypted, or to this machine.
class SecureNetworking {
public:
    struct Response {
        int statusCode = 0;
        std::string data;

        /// 200 to 299, or 304.
        bool IsSuccess() const { return (statusCode >= 200 && statusCode <= 299) || statusCode == 304; }
        /// Bytes that are no UTF-8 are replaced.
        std::string DataAsText() const;
    };
    /// Always called, in a later frame; with null when there was no answer or the request could not be made.
    using Callback = std::function<void(const Response* response)>;
    /// Names may repeat; of headers the last one counts.
    using Values = std::vector<std::pair<std::string, std::string>>;

    static void Get(const std::string& url, const std::string& path, const std::string& login,
                    const std::string& password, Callback callback,
                    const std::optional<Values>& queryParameters = std::nullopt, const Values& headers = {});
    static void Post(const std::string& url, const std::string& path, const std::string& login,
                     const std::string& password, std::string data, Callback callback,
                     const std::optional<Values>& queryParameters = std::nullopt, const Values& headers = {});
};

}  // namespace Harrowen

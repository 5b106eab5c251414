/*
 * Splits a link into scheme, path and arguments; a link without a scheme before "://" gives an
 * empty message.
 */
#include "engine/base/Text.h"
#include "engine/net/WebAddress.h"
#include "platform/services/popups/IWebViewController.h"

namespace Harrowen::Platform::Popups {

WebViewMessage WebViewMessage::Of(const std::string& link) {
    const size_t scheme = link.find("://");
    if (scheme == link.npos || scheme == 0) return {};
    const size_t hostBegin = scheme + 3;
    const size_t hostEnd = std::min(link.find_first_of("/?#", hostBegin), link.size());
    const std::string host = link.substr(hostBegin, hostEnd - hostBegin);
    const std::string path = link.substr(hostEnd, std::min(link.find_first_of("?#", hostEnd), link.size()) - hostEnd);

    WebViewMessage message;
    message.RawMessage = link;
    message.Scheme = Engine::ToLower(link.substr(0, scheme));
    message.Path = Engine::ToLower(host.substr(0, host.find(':')));
    if (path != "/" || link.ends_with('/')) message.Path += path;
    for (const auto& [name, value] : Engine::WebAddress(link).query) {
        std::string& values = message.Args[name];
        // Values of a repeated name are joined: 1 and 2 give "1,2".
        values += (values.empty() ? "" : ",") + value;
    }
    return message;
}

}  // namespace Harrowen::Platform::Popups

#pragma once

#include <regex>
#include <string>

#include <google/protobuf/message.h>
#include <google/protobuf/text_format.h>

namespace Support {

/// Returns the type and the fields of a message in one line, such as `FreeItem amount: 3`. The library's own
/// ShortDebugString adds random words in newer versions.
inline std::string MessageText(const google::protobuf::Message& message) {
    std::string fields;
    if (!google::protobuf::TextFormat::PrintToString(message, &fields)) return "";
    if (fields.ends_with('\n')) fields.pop_back();
    return std::string(message.GetDescriptor()->name()) + " " + std::regex_replace(fields, std::regex("\n *"), " ");
}

}  // namespace Support

/*
 * Builds an exception from a failed answer of the configuration service and turns it into readable
 * text. The body is parsed into a message, a status code and details, and each detail is reduced
 * to its type and a text that depends on that type. If the body can't be parsed, a substitute
 * exception carries the parser's message in Cause. ToString prints whatever was collected.
 */
#include "platform/more/configuration/ConfigurationApiException.h"

#include "engine/base/EnumNames.h"

namespace Harrowen::Platform::Configuration {
namespace {

constexpr std::string_view StandardType = "type.googleapis.com/google.rpc.";

struct ErrorBody {
    std::string message;
    int code = 0;
    std::vector<Engine::Json> details;
    void Describe(Engine::Fields& f) { f("message", message)("code", code)("details", details); }
};

/// The fields of all kinds of details. Each kind uses some of them.
struct ErrorDetail {
    struct Violation {
        std::string Field, Description;
        void Describe(Engine::Fields& f) { f("Field", Field)("Description", Description); }
    };
    std::string Type, RequestID, ResourceType, ResourceName, Owner, Description;
    std::vector<Violation> FieldViolations;
    void Describe(Engine::Fields& f) {
        f("@type", Type)("requestId", RequestID)("ResourceType", ResourceType)("ResourceName", ResourceName);
        f("Owner", Owner)("Description", Description)("FieldViolations", FieldViolations);
    }
};

// Picks the text by the part of the type behind StandardType:
// "type.googleapis.com/google.rpc.RequestInfo" gives the kind "RequestInfo". A type with another
// start gives an empty kind and ends at "No info for type".
std::string TextOfDetail(const ErrorDetail& detail) {
    const std::string_view type = detail.Type;
    const std::string_view kind = type.starts_with(StandardType) ? type.substr(StandardType.size()) : "";
    if (kind == "RequestInfo") return "RequestID = " + detail.RequestID;
    if (kind == "ResourceInfo") {
        return "ResourceType = " + detail.ResourceType + "\nResourceName = " + detail.ResourceName +
               "\nOwner = " + detail.Owner + "\nDescription = " + detail.Description;
    }
    if (kind != "BadRequest") return "No info for type " + detail.Type;
    // Without violations the text stays empty, so the heading never stands alone.
    std::string text = detail.FieldViolations.empty() ? "" : "Field violations:";
    for (const auto& violation : detail.FieldViolations) {
        text += "\n" + violation.Field + " = " + violation.Description;
    }
    return text;
}

}  // namespace

ConfigurationApiException ConfigurationApiException::FromJsonString(std::string_view body) {
    const auto read = Engine::FromJson<ErrorBody>(body);
    ConfigurationApiException exception(read.message);
    // The number is converted unchecked: 5 becomes NotFound, and a number without an enumerator is
    // kept as it is.
    exception.Code = StatusCode(read.code);
    for (const Engine::Json& json : read.details) {
        // A detail that can't be parsed discards everything read so far and leads to the
        // substitute in FromPlatformNetworkResponse.
        const auto detail = Engine::FromJson<ErrorDetail>(json);
        exception.Details.push_back({detail.Type, TextOfDetail(detail)});
    }
    return exception;
}

ConfigurationApiException ConfigurationApiException::FromPlatformNetworkResponse(const PlatformResponse& response) {
    try {
        return FromJsonString(response.RawData);
    } catch (const Engine::JsonError& error) {
        ConfigurationApiException exception("Failed to parse Configuration error response");
        exception.Code = StatusCode::Unknown;
        exception.Cause = error.what();
        if (!response.Error) return exception;
        ErrorDetail detail;
        // Takes the type of a regular detail so that TextOfDetail formats the network error as a
        // ResourceInfo.
        detail.Type = std::string(StandardType) + "ResourceInfo";
        detail.ResourceType = detail.ResourceName = "configuration";
        detail.Owner = "ConfigurationManager";
        detail.Description = *response.Error;
        exception.Details.push_back({detail.Type, TextOfDetail(detail)});
        return exception;
    }
}

// The code appears as name and number, such as "Code=NotFound (5)". Cause and details are left out
// if they are empty.
std::string ConfigurationApiException::ToString() const {
    std::string text = std::string("ConfigurationApiException: ") + what() +
                       ". Code=" + std::string(Engine::EnumName(Code)) + " (" + std::to_string(int(Code)) + ")\n";
    if (!Cause.empty()) text += "Caused by " + Cause + "\n";
    if (!Details.empty()) text += "Details:\n";
    for (const SingleError& detail : Details) text += "\n" + detail.Type + ":\n" + detail.Text + "\n";
    return text;
}

}  // namespace Harrowen::Platform::Configuration

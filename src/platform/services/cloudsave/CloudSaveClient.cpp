/*
 * Builds the requests for publishing documents and turns failed responses into exceptions. Publish
 * adds the device and the document to the owner's ids and hands the request to Send, which refuses
 * it if the player isn't authenticated. The templates in the header use the same helpers for
 * fetching.
 */
#include "platform/services/cloudsave/CloudSaveClient.h"

#include "engine/base/Format.h"

namespace Harrowen::Platform::CloudSave {

std::string CloudSaveClient::Url(std::string_view route, const std::string& documentId) const {
    return ServiceUrl(networking.Hosts().CloudSaveHost, {route, documentId});
}

Engine::Json CloudSaveClient::Body() const {
    // The account id is asked for with each request, so it follows a change of player.
    return {{"tenant_id", owner.TenantId}, {"account_id", owner.AccountId()}};
}

PlatformRequest CloudSaveClient::Post(std::string_view route, const std::string& documentId,
                                      const Engine::Json& body) const {
    return {Url(route, documentId), "POST", {}, Engine::JsonText(body), {}};
}

CloudSaveClient::Answer<PublishDocumentResponse> CloudSaveClient::Publish(std::string_view route,
                                                                          const std::string& documentId,
                                                                          Engine::Json document) const {
    const Engine::World::Use here = networking.UseWorld();
    Engine::Json body = Body();
    body["device_id"] = owner.DeviceId;
    body["document"] = std::move(document);
    return Send<PublishDocumentResponse>(Post(route, documentId, body));
}

std::exception_ptr CloudSaveClient::FailureOf(const PlatformResponse& response, bool isReadable) {
    // A response without an error still fails if its content can't be read. The exception then
    // keeps the real status, such as 200, so the code alone doesn't show a failure.
    if (!response.Error && isReadable) return nullptr;
    const std::string why = response.Error.value_or("Failed to deserialize server response.");
    return std::make_exception_ptr(
        CloudSaveError(response.StatusCode, Engine::Format("{0} ({1})", why, response.StatusCode)));
}

}  // namespace Harrowen::Platform::CloudSave

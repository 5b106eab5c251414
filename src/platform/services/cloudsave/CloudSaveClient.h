#pragma once

#include <stdexcept>

#include "platform/api/Result.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform::CloudSave {

class CloudSaveError : public std::runtime_error {
public:
    CloudSaveError(int code, const std::string& message) : std::runtime_error(message), ErrorCode(code) {}
    /// Same values as PlatformResponse::StatusCode.
    int ErrorCode;
};

struct PublishDocumentResponse {
    std::string DocumentId;
    int64_t TimestampInMilliseconds = 0;
    void Describe(Engine::Fields& fields) {
        // The service uses either name for the time.
        fields("documentId", DocumentId)("timestampMilli", TimestampInMilliseconds);
        fields("timestampInMilliseconds", TimestampInMilliseconds);
    }
};

template <class T>
struct Document : PublishDocumentResponse {
    T Data{};
    void Describe(Engine::Fields& fields) {
        PublishDocumentResponse::Describe(fields);
        fields("data", Data);
    }
};

/// A document that every player can read.
template <class T>
struct PublicDocument {
    std::string AccountId;
    T Data{};
    void Describe(Engine::Fields& fields) { fields("accountId", AccountId)("data", Data); }
};

/// Stores documents of the player's account in the cloud: private ones, and public ones that other players can read. T
/// is any type that can be converted to JSON. Every failure holds a CloudSaveError.
class CloudSaveClient {
public:
    struct Owner {
        std::string TenantId, DeviceId;
        /// Returns the account id of the current player.
        std::function<std::string()> AccountId;
        /// Requests fail while this returns false.
        std::function<bool()> IsAuthenticated;
    };
    CloudSaveClient(const PlatformNetworking& networking, Owner owner)
        : networking(networking), owner(std::move(owner)) {}

    template <class T>
    using Answer = Engine::Task<Result<T>>;

    template <class T>
    Answer<Document<T>> FetchDocument(const std::string& documentId) const {
        const Engine::World::Use here = networking.UseWorld();
        PlatformRequest request{Url("documents", documentId)};
        request.QueryParameters = {{"tenant_id", owner.TenantId}, {"account_id", owner.AccountId()}};
        return Unwrap(Send<DocumentReply<Document<T>>>(std::move(request)));
    }
    template <class T>
    Answer<std::vector<PublicDocument<T>>> FetchPublicDocuments(const std::string& documentId,
                                                                const std::vector<std::string>& accountIds) const {
        const Engine::World::Use here = networking.UseWorld();
        Engine::Json body = Body();
        body["public_account_ids"] = accountIds;
        return Unwrap(Send<DocumentsReply<PublicDocument<T>>>(Post("get-public-documents", documentId, body)));
    }
    // Wait for the answer before you publish the same document again. Failed requests are repeated, so an older version
    // could otherwise replace a newer one.
    template <class T>
    Answer<PublishDocumentResponse> PublishDocument(const std::string& documentId, const T& document) const {
        return Publish("documents", documentId, Engine::ToJson(document));
    }
    template <class T>
    Answer<PublishDocumentResponse> PublishPublicDocument(const std::string& documentId, const T& document) const {
        return Publish("public-documents", documentId, Engine::ToJson(document));
    }

private:
    template <class T>
    struct DocumentReply {
        using Content = T;
        std::optional<T> content;
        void Describe(Engine::Fields& fields) { fields("document", content); }
    };
    template <class T>
    struct DocumentsReply {
        using Content = std::vector<T>;
        /// Services may leave out an empty list.
        std::optional<Content> content = Content();
        void Describe(Engine::Fields& fields) { fields("documents", content); }
    };

    std::string Url(std::string_view route, const std::string& documentId) const;
    Engine::Json Body() const;
    PlatformRequest Post(std::string_view route, const std::string& documentId, const Engine::Json& body) const;
    Answer<PublishDocumentResponse> Publish(std::string_view route, const std::string& documentId,
                                            Engine::Json document) const;
    /// Returns the error of a response. Null if it succeeded.
    static std::exception_ptr FailureOf(const PlatformResponse& response, bool isReadable);

    template <class Reply>
    Answer<Reply> Send(PlatformRequest request) const {
        if (!owner.IsAuthenticated()) return Refuse<Reply>();
        return Receive<Reply>(networking.SendRequest<Reply>(std::move(request)));
    }
    template <class Reply>
    static Answer<Reply> Refuse() {
        co_return Result<Reply>::Error(std::make_exception_ptr(CloudSaveError(
            400, "Cloud Save didn't finish initialization because the player is not yet authenticated.")));
    }
    template <class Reply>
    static Answer<Reply> Receive(Engine::Task<PlatformNetworkResponse<Reply>> sent) {
        PlatformNetworkResponse<Reply> response = co_await sent;
        if (auto failure = FailureOf(response, response.Data.has_value())) co_return Result<Reply>::Error(failure);
        co_return Result<Reply>::Success(std::move(*response.Data));
    }
    template <class Reply>
    static Answer<typename Reply::Content> Unwrap(Answer<Reply> sent) {
        using Content = typename Reply::Content;
        const Result<Reply> reply = co_await sent;
        if (!reply.IsSuccessful()) co_return Result<Content>::Error(reply.Exception());
        if (!reply.Value().content) co_return Result<Content>::Error(FailureOf({.StatusCode = 200}, false));
        co_return Result<Content>::Success(*reply.Value().content);
    }

    const PlatformNetworking& networking;
    const Owner owner;
};

}  // namespace Harrowen::Platform::CloudSave

/*
 * Packs messages into one container of Any values and finds them again by type name. Unmarshal
 * tries the values in order with TryParse, which returns null for another type and also for
 * contents that can't be decoded, so the search then goes on.
 */
#include "protocol/platform/login/HookContainer.h"

#include <stdexcept>

#include "protocol/platform/login/intermediate.pb.h"

namespace Protocol {

namespace {

std::unique_ptr<Message> TryParse(const google::protobuf::Any& packed, const Message& wantedType) {
    const std::string& url = packed.type_url();
    const size_t slash = url.rfind('/');
    // Only the part after the last slash counts, so "x/a.B" matches the type a.B with any prefix.
    if (slash == std::string::npos || url.substr(slash + 1) != wantedType.GetDescriptor()->full_name()) return nullptr;
    std::unique_ptr<Message> message(wantedType.New());
    return Decode(packed.value(), *message) ? std::move(message) : nullptr;
}

}  // namespace

std::string Marshal(std::span<const Message* const> messages) {
    protos::v1::Intermediate container;
    for (const Message* message : messages) (void)container.add_values()->PackFrom(*message);
    return Encode(container);
}

std::unique_ptr<Message> Unmarshal(std::string_view bytes, const Message& wantedType) {
    const auto container = Decode<protos::v1::Intermediate>(bytes);
    if (!container) throw std::invalid_argument("The hook container is malformed");
    for (const auto& packed : container->values()) {
        if (auto message = TryParse(packed, wantedType)) return message;
    }
    return nullptr;
}

}  // namespace Protocol

/*
 * Packs and unpacks the messages that login hooks exchange, as Protobuf or as a JSON list, and
 * builds the error for a missing argument. HookPool gives the hooks' results to Marshal, and
 * HookArguments calls Unmarshal for a parameter that the caller hasn't passed.
 */
#include "platform/services/metagameconnection/Hooks.h"

#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/base/TypeName.h"
#include "protocol/platform/login/HookContainer.h"

namespace Harrowen::MetagameBase {

std::string HookProtobufSerializer::Marshal(const std::vector<std::unique_ptr<Protocol::Message>>& messages) const {
    std::vector<const Protocol::Message*> each;
    for (auto& message : messages) each.push_back(message.get());
    return Protocol::Marshal(each);
}

bool HookProtobufSerializer::Unmarshal(std::string_view container, Protocol::Message& into) const {
    const auto found = Protocol::Unmarshal(container, into);
    if (found) into.GetReflection()->Swap(&into, found.get());
    return found != nullptr;
}

std::string HookJSONSerializer::Marshal(const std::vector<std::unique_ptr<Protocol::Message>>& messages) const {
    std::vector<std::string> texts;
    for (auto& message : messages) texts.push_back(Protocol::ToJson(*message));
    return Engine::ToJsonText(texts);
}

bool HookJSONSerializer::Unmarshal(std::string_view container, Protocol::Message& into) const {
    std::vector<std::string> texts;
    try {
        Engine::ReadJson(container, texts);
    } catch (const Engine::JsonError& error) {
        throw std::invalid_argument(std::string("The hook container is malformed: ") + error.what());
    }
    // Stops at the first text that fits, so the packing order decides between types that accept
    // the same JSON.
    return std::any_of(texts.begin(), texts.end(), [&](auto& text) { return Protocol::FromJson(text, into); });
}

void HookArguments::FailMissing(const std::type_info& type, std::string_view method) {
    // For `A::B::Run`, the method is `Run` and the owner `A::B` is cut to `B`. Without a
    // namespace, rfind returns npos, and npos + 1 is 0, so nothing is cut.
    const size_t end = method.rfind("::");
    std::string_view owner = method.substr(0, end);
    owner.remove_prefix(owner.rfind(':') + 1);
    throw std::invalid_argument(Engine::Format("Hook message missing arguments ({0}) for method {1} of {2}",
                                               Engine::TypeName(type), method.substr(end + 2), owner));
}

std::string_view Hook::NameIn(std::string_view signature) {
    // Searches for the name of To()'s template parameter, so renaming `Method` there breaks this.
    const size_t begin = signature.find("Method = &") + std::string_view("Method = &").size();
    return signature.substr(begin, signature.find_first_of(";,]", begin) - begin);
}

}  // namespace Harrowen::MetagameBase

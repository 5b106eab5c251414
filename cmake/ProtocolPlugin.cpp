// A protoc plugin that writes the standard C++ code with three changes:
// - A map field is a list of its entries. The encoded bytes are the same, but the entries keep their order.
// - The accessors of playerXp are called player_xp() and set_player_xp(). The JSON name stays playerXp.
// - -0.0 counts as the default value and isn't sent, as in all other programs that speak this protocol.
#include <google/protobuf/compiler/cpp/cpp_generator.h>
#include <google/protobuf/compiler/plugin.h>
#include <google/protobuf/compiler/plugin.pb.h>

#include <cctype>
#include <regex>

using namespace google::protobuf;

static std::string SeparateWords(const std::string& name) {
    static const std::regex wordAfterWord("([a-z0-9])([A-Z])");
    static const std::regex wordAfterAcronym("([A-Z])([A-Z][a-z])");
    std::string words = std::regex_replace(std::regex_replace(name, wordAfterWord, "$1_$2"), wordAfterAcronym, "$1_$2");
    for (char& letter : words) letter = char(std::tolower(letter));
    return words;
}

static void Adapt(FileDescriptorProto& file) {
    if (file.package() == "google.protobuf") return;
    for (auto& message : *file.mutable_message_type()) {
        for (auto& field : *message.mutable_field()) field.set_name(SeparateWords(field.name()));
        for (auto& entry : *message.mutable_nested_type()) entry.mutable_options()->clear_map_entry();
    }
}

int main() {
    compiler::CodeGeneratorRequest request;
    if (!request.ParseFromFileDescriptor(0)) return 1;
    for (auto& file : *request.mutable_proto_file()) Adapt(file);

    compiler::CodeGeneratorResponse response;
    std::string error;
    if (!compiler::GenerateCode(request, compiler::cpp::CppGenerator(), &response, &error)) response.set_error(error);

    // Changes only the code that serializes a field or computes its size. Copying and merging keep the sign of -0.0.
    const std::regex bitsOfWrittenNumber(R"(if \(raw_(\w+) != 0\) (\{\s+(target|total_size) ))");
    for (auto& file : *response.mutable_file()) {
        file.set_content(std::regex_replace(file.content(), bitsOfWrittenNumber, "if (tmp_$1 != 0) $2"));
    }
    return response.SerializeToFileDescriptor(1) ? 0 : 1;
}

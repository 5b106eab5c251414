// schema_adapter FILE
//
// Changes the schemas in a file that protoc wrote with --descriptor_set_out:
// - A map field becomes a list of its entries. The encoded bytes are the same, but the entries keep their order.
// - playerXp becomes player_xp, so that its accessors are called player_xp() and set_player_xp(). The JSON name stays
//   playerXp.
#include <google/protobuf/descriptor.pb.h>

#include <cctype>
#include <fstream>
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

int main(int, char** arguments) {
    FileDescriptorSet schemas;
    std::ifstream in(arguments[1], std::ios::binary);
    if (!schemas.ParseFromIstream(&in)) return 1;
    for (auto& file : *schemas.mutable_file()) Adapt(file);
    std::ofstream out(arguments[1], std::ios::binary);
    return schemas.SerializeToOstream(&out) && out.flush() ? 0 : 1;
}

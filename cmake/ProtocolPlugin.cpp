// A protoc plugin that writes the standard C++ code with two changes. Every map field becomes an ordered list of its
// entries: the same bytes on the wire, but the entries keep their order. And -0.0 counts as a default, as for all
// peers.
#include <google/protobuf/compiler/cpp/cpp_generator.h>
#include <google/protobuf/compiler/plugin.h>
#include <google/protobuf/compiler/plugin.pb.h>

#include <regex>

using namespace google::protobuf;

static void TurnMapsIntoLists(FileDescriptorProto& file) {
    if (file.package() == "google.protobuf") return;
    for (auto& message : *file.mutable_message_type()) {
        for (auto& entry : *message.mutable_nested_type()) entry.mutable_options()->clear_map_entry();
    }
}

int main() {
    compiler::CodeGeneratorRequest request;
    if (!request.ParseFromFileDescriptor(0)) return 1;
    for (auto& file : *request.mutable_proto_file()) TurnMapsIntoLists(file);

    compiler::CodeGeneratorResponse response;
    std::string error;
    if (!compiler::GenerateCode(request, compiler::cpp::CppGenerator(), &response, &error)) response.set_error(error);

    // Only where a field is written or measured: copying and merging keep the sign.
    const std::regex bitsOfWrittenNumber(R"(if \(raw_(\w+) != 0\) (\{\s+(target|total_size) ))");
    for (auto& file : *response.mutable_file()) {
        file.set_content(std::regex_replace(file.content(), bitsOfWrittenNumber, "if (tmp_$1 != 0) $2"));
    }
    return response.SerializeToFileDescriptor(1) ? 0 : 1;
}

/*
 * Lists a folder's JSON files and finds member names that an object repeats. The second job feeds
 * the text to the library's event parser, whose handler builds no document: each object marks
 * where its names start on a shared stack, and its end sorts them, collects the duplicates and
 * removes them.
 */
#include "engine/base/JsonFiles.h"

#include <algorithm>

#include "engine/base/Json.h"

namespace Engine {
namespace {

class NameCounter {
public:
    std::vector<std::string> repeated;

    bool null() { return true; }
    bool boolean(bool) { return true; }
    bool number_integer(int64_t) { return true; }
    bool number_unsigned(uint64_t) { return true; }
    bool number_float(double, const std::string&) { return true; }
    bool string(std::string&) { return true; }
    bool binary(Json::binary_t&) { return true; }
    bool start_array(size_t) { return true; }
    bool end_array() { return true; }
    bool start_object(size_t) {
        // An inner object's names go on top of the outer one's: if that has 2 so far, the inner
        // section starts at index 2.
        begins.push_back(names.size());
        return true;
    }
    bool end_object() {
        const auto first = names.begin() + std::ptrdiff_t(begins.back());
        std::sort(first, names.end());
        // The search resumes one name further, so a name that occurs three times is added twice.
        for (auto name = std::adjacent_find(first, names.end()); name != names.end();
             name = std::adjacent_find(name + 1, names.end())) {
            repeated.push_back(*name);
        }
        names.erase(first, names.end());
        begins.pop_back();
        return true;
    }
    bool key(std::string& name) {
        names.push_back(std::move(name));
        return true;
    }
    // Returning false stops the parse; names already found in finished objects are kept.
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) { return false; }

private:
    std::vector<std::string> names;  // member names of all objects that haven't ended
    std::vector<size_t> begins;
};

}  // namespace

std::vector<std::filesystem::path> JsonFilesIn(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder, none)) {
        const std::filesystem::path& file = entry.path();
        if (file.extension() == ".json" && !file.filename().string().starts_with('.')) files.push_back(file);
    }
    std::ranges::sort(files);
    return files;
}

std::vector<std::string> RepeatedNames(std::string_view json) {
    NameCounter counter;
    Json::sax_parse(json.begin(), json.end(), &counter);
    return std::move(counter.repeated);
}

}  // namespace Engine

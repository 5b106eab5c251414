#include "engine/render/Shader.h"

#include <charconv>

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Engine {

/// Reads one shader's files into a Shader.
struct ShaderReader {
    Shader& shader;
    // Lines before the first pass. Read puts them in front of every pass's common lines.
    std::vector<Shader::Line> shared;
    // Where source lines currently go. It points into this object at first and into the newest
    // pass later, so a reader must not be copied or moved.
    std::vector<Shader::Line>* into = &shared;

    [[noreturn]] void Fail(const Shader::Line& at, const std::string& message) const {
        throw std::runtime_error(shader.files[size_t(at.file)] + ":" + std::to_string(at.number) + ": " + message);
    }

    void ReadFile(const std::string& path, int depth = 0) {
        // A file that was included before keeps its index. `files` and `places` grow together, so
        // an index fits both.
        auto file = int(std::find(shader.files.begin(), shader.files.end(), path) - shader.files.begin());
        if (file == int(shader.files.size())) {
            shader.files.push_back(path);
            shader.places.push_back(World::Current().Options().content / path);
        }
        std::string text = ReadContentFile(path);
        // Repeated for each file, so that the time covers the includes as well.
        shader.newest = Newest(shader);

        std::string_view rest = text;
        for (int number = 1; !rest.empty(); ++number) {
            // Without a final newline, the last line ends at the end of the text. For "a\nb", the
            // first round removes two characters and the second the remaining one.
            size_t end = std::min(rest.find('\n'), rest.size());
            Shader::Line line{file, number, std::string(rest.substr(0, end))};
            rest.remove_prefix(std::min(end + 1, rest.size()));
            // The words are views into line.text, so they must not be used once the line has been
            // moved away.
            std::vector<std::string_view> words = Words(line.text);
            if (words.size() >= 2 && words[0] == "#include") {
                // The shader's own file has depth 0. An include within a file at depth 9 fails,
                // which ends circular includes.
                if (depth > 8) Fail(line, "files include each other");
                std::string_view name = words[1];
                // Strips the quotes or angle brackets around the name. Either way, the path starts
                // at "shaders/", not at the including file.
                if (name.size() > 2) name = name.substr(1, name.size() - 2);
                // The included file shares `into`, so its lines land where the include stands. A
                // pass or stage that it opens stays open after it.
                ReadFile("shaders/" + std::string(name), depth + 1);
            } else if (words.size() >= 2 && words[0] == "#pragma") {
                Pragma(line, std::span(words).subspan(1));
            } else {
                into->push_back(std::move(line));
            }
        }
    }

    static std::vector<std::string_view> Words(std::string_view line) {
        std::vector<std::string_view> words;
        size_t first = line.find_first_not_of(" \t\r");
        if (first == line.npos || line[first] != '#') return words;
        line = line.substr(0, line.find("//"));
        while ((first = line.find_first_not_of(" \t\r")) != line.npos) {
            line.remove_prefix(first);
            size_t end = std::min(line.find_first_of(" \t\r"), line.size());
            words.push_back(line.substr(0, end));
            line.remove_prefix(end);
        }
        return words;
    }

    void Pragma(const Shader::Line& line, std::span<const std::string_view> words) {
        std::string_view what = words[0];
        auto wordAt = [&](size_t index) {
            if (index >= words.size()) Fail(line, "a value is missing after " + std::string(what));
            return words[index];
        };
        if (what == "property") {
            Property(line, wordAt(1), words.subspan(2));
        } else if (what == "keywords") {
            for (auto word : words.subspan(1)) shader.keywords.emplace_back(word);
            // Counts the keywords of all such lines together, includes among them.
            if (shader.keywords.size() > 64) Fail(line, "more than 64 keywords");
        } else if (what == "queue") {
            shader.queue = int(Number(line, wordAt(1)));
        } else if (what == "type") {
            shader.type = wordAt(1);
        } else if (what == "pass") {
            shader.passes.emplace_back().name = words.size() > 1 ? words[1] : "";
            // Adding a pass may move the earlier ones in memory, so `into` has to be set anew
            // right away. Lines go to the common part until "vertex" or "fragment" follows.
            into = &shader.passes.back().common;
        } else if (shader.passes.empty()) {
            Fail(line, "unknown, or not allowed before the first pass: " + std::string(what));
        } else {
            PassPragma(line, shader.passes.back(), what, wordAt);
        }
    }

    template <class WordAt>
    void PassPragma(const Shader::Line& line, Shader::Pass& pass, std::string_view what, WordAt wordAt) {
        if (what == "vertex") {
            into = &pass.vertex;
        } else if (what == "fragment") {
            into = &pass.fragment;
        } else if (what == "blend") {
            // Choice stores the index in this list, so the order is part of the meaning: "blend
            // SourceAlpha OneMinusSourceAlpha" gives 5 and 10.
            static constexpr std::string_view Names[] = {"Zero",
                                                         "One",
                                                         "DestinationColor",
                                                         "SourceColor",
                                                         "OneMinusDestinationColor",
                                                         "SourceAlpha",
                                                         "OneMinusSourceColor",
                                                         "DestinationAlpha",
                                                         "OneMinusDestinationAlpha",
                                                         "SourceAlphaSaturate",
                                                         "OneMinusSourceAlpha"};
            pass.blends = true;
            pass.source = Choice(line, wordAt(1), Names);
            pass.destination = Choice(line, wordAt(2), Names);
        } else if (what == "cull") {
            static constexpr std::string_view Names[] = {"off", "front", "back"};
            pass.cull = Choice(line, wordAt(1), Names);
        } else if (what == "depth") {
            // The index is cast to DepthTest, so the names must stay in the order of that enum.
            static constexpr std::string_view Tests[] = {"always", "lequal", "less", "equal", "greater"};
            static constexpr std::string_view Writing[] = {"off", "on"};
            pass.depthTest = DepthTest(Choice(line, wordAt(1), Tests).value);
            pass.depthWrite = Choice(line, wordAt(2), Writing);
        } else if (what == "offset") {
            pass.slopeOffset = Number(line, wordAt(1));
            pass.stepOffset = Number(line, wordAt(2));
        } else if (what == "mask") {
            // Starts with no channel and adds one bit for each letter: "rgb" gives 1 + 2 + 4 = 7.
            // Other characters are ignored, so "0" switches off all colour writing.
            pass.colorMask = 0;
            for (char channel : wordAt(1)) {
                size_t bit = std::string_view("rgba").find(channel);
                if (bit < 4) pass.colorMask |= uint8_t(1 << bit);
            }
        } else {
            Fail(line, "unknown: " + std::string(what));
        }
    }

    Shader::Setting Choice(const Shader::Line& line, std::string_view word, std::span<const std::string_view> names) {
        // A word with a leading underscore names a shader value. Its id is kept in place of a
        // fixed choice, and the value stays 0.
        if (word.starts_with('_')) return {0, ShaderName(word).Id()};
        auto found = std::find(names.begin(), names.end(), word);
        if (found == names.end()) Fail(line, "unknown: " + std::string(word));
        return {int(found - names.begin())};
    }

    void Property(const Shader::Line& line, ShaderName name, std::span<const std::string_view> values) {
        // A single word that starts with a letter is a texture's name; anything else must be
        // numbers.
        if (values.size() == 1 && std::isalpha(values[0][0])) {
            auto texture = Texture::Named(values[0]);
            if (!texture) Fail(line, "unknown texture: " + std::string(values[0]));
            shader.defaults.Set(name, std::move(texture));
            return;
        }
        float numbers[4] = {};
        if (values.empty() || values.size() > 4) Fail(line, "a property starts with one to four numbers");
        // One number is stored as a float, more as a vector whose missing components are 0: "1 2"
        // becomes (1, 2, 0, 0).
        for (size_t i = 0; i < values.size(); ++i) numbers[i] = Number(line, values[i]);
        if (values.size() == 1)
            shader.defaults.Set(name, numbers[0]);
        else
            shader.defaults.Set(name, Vector4{numbers[0], numbers[1], numbers[2], numbers[3]});
    }

    float Number(const Shader::Line& line, std::string_view word) {
        float value = 0;
        auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
        // The whole word must be consumed; otherwise "1.5x" would pass as 1.5.
        if (error != std::errc() || end != word.data() + word.size()) Fail(line, "not a number: " + std::string(word));
        return value;
    }

    static void Read(Shader& shader, const std::string& name) {
        // Everything is parsed into a separate object, so an error thrown on the way leaves
        // `shader` untouched.
        Shader fresh;
        fresh.name = name;
        ShaderReader reader{fresh, {}};
        reader.ReadFile("shaders/" + name + ".glsl");
        if (fresh.passes.empty()) throw std::runtime_error(fresh.files[0] + ": there is no pass");
        // Waits until all files are read. The shared lines come first because a pass may use what
        // they declare.
        for (auto& pass : fresh.passes)
            pass.common.insert(pass.common.begin(), reader.shared.begin(), reader.shared.end());
        // The version and the compiled programs belong to the old object and would be lost in the
        // assignment. They are taken over only here, after the last check that can fail.
        fresh.version = shader.version + 1;
        fresh.compiled = std::move(shader.compiled);
        shader = std::move(fresh);
    }
    // Files that can't be examined are skipped; if that applies to all, the result is the earliest
    // possible time.
    static std::filesystem::file_time_type Newest(const Shader& shader) {
        auto newest = std::filesystem::file_time_type::min();
        for (auto& file : shader.places) {
            std::error_code missing;
            auto written = std::filesystem::last_write_time(file, missing);
            if (!missing) newest = std::max(newest, written);
        }
        return newest;
    }
    static void SetNewest(Shader& shader, std::filesystem::file_time_type time) { shader.newest = time; }
};

namespace {
/// Shaders by name. Null if a shader has an error.
WorldLocal<std::map<std::string, std::shared_ptr<Shader>, std::less<>>> shaders;
}  // namespace

std::shared_ptr<const Shader> Shader::Find(std::string_view name) {
    auto& known = *shaders;
    if (auto found = known.find(name); found != known.end()) return found->second;
    auto shader = std::make_shared<Shader>();
    try {
        ShaderReader::Read(*shader, std::string(name));
    } catch (const std::exception& error) {
        Log(LogLevel::Error, "Shader " + std::string(name) + ": " + error.what());
        // The null is stored too, so a broken shader is reported once and later calls return null
        // without reading it again. ReloadChanged skips it as well.
        shader = nullptr;
    }
    known.emplace(name, shader);
    return shader;
}

void Shader::ReloadChanged() {
    for (auto& [name, shader] : *shaders) {
        if (!shader) continue;
        auto newest = ShaderReader::Newest(*shader);
        // Any difference counts, not just a later time, so restoring an older copy of the newest
        // file also causes a reload.
        if (newest == shader->newest) continue;
        try {
            ShaderReader::Read(*shader, name);
        } catch (const std::exception& error) {
            Log(LogLevel::Error, "Shader " + name + " stays as it was: " + error.what());
            // Remembers the time of the failed attempt. Without this, each call would parse the
            // same broken files and log the error again.
            ShaderReader::SetNewest(*shader, newest);
        }
    }
}

// If several passes share a name, the first one is returned; -1 means there is none.
int Shader::FindPass(ShaderName pass) const {
    for (size_t i = 0; i < passes.size(); ++i) {
        if (passes[i].name == pass) return int(i);
    }
    return -1;
}

}  // namespace Engine

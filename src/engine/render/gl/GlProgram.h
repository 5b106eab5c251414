#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/render/Material.h"
#include "engine/render/gl/GlObjects.h"

namespace Engine {

/// One pass of a shader, compiled with one set of keywords. Remembers what its parameters were last set to.
class GlProgram {
public:
    struct Parameter {
        ShaderName name;
        int location = -1;
        uint32_t type = 0;
        int size = 1;
        /// For textures; otherwise -1.
        int unit = -1;
        /// What is bound for it.
        std::shared_ptr<Texture> texture;
    };
    uint32_t name = 0;
    /// Where the matrices of the object and of its normals go.
    int place = -1, turn = -1;
    std::vector<Parameter> parameters;

    /// Null, with the compiler's words about the shader's own files and lines in message, when it has an error.
    static std::unique_ptr<GlProgram> Compile(const Shader& shader, int pass, uint64_t variant,
                                              std::shared_ptr<GlShared> shared, std::string& message);
    ~GlProgram();

    /// Brings all parameters to the values that hold for a draw.
    void Apply(const Material& material, const Block* block, const Block& globals);

private:
    void Set(Parameter& parameter, const Block& source, const Block::Value& value);
    /// From the material, the globals or the shader.
    void SetUsual(Parameter& parameter, const Material& material, const Block& globals);

    std::shared_ptr<GlShared> shared;
    const Material* lastMaterial = nullptr;
    uint64_t materialVersion = 0, globalsVersion = 0, blockVersion = 0;
    /// Parameters that the last draw's block set.
    std::vector<int> overridden;
};

/// A shader's programs, by pass and keywords.
struct GlShader final : Shader::Compiled {
    explicit GlShader(std::shared_ptr<GlShared> shared) : shared(std::move(shared)) {}

    std::shared_ptr<GlShared> shared;
    struct PassPrograms {
        std::vector<std::pair<uint64_t, std::shared_ptr<GlProgram>>> variants;
        /// Stands in for variants with errors.
        std::shared_ptr<GlProgram> good;
    };
    int version = 0;
    std::vector<PassPrograms> passes;

    /// Compiles at first use. Null when no variant of the pass ever was right.
    GlProgram* Find(const Shader& shader, int pass, uint64_t variant);

private:
    /// Those of the text before, until the new text gives better ones.
    std::vector<PassPrograms> previous;
};

}  // namespace Engine

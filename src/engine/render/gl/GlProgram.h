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

/// A shader pass, compiled with one set of keywords. Remembers its current parameter values, to set only those that
/// change.
class GlProgram {
public:
    struct Parameter {
        ShaderName name;
        int location = -1;
        uint32_t type = 0;
        int size = 1;
        /// Texture unit, or -1 if the parameter isn't a texture.
        int unit = -1;
        /// The texture that is currently assigned.
        std::shared_ptr<Texture> texture;
    };
    uint32_t name = 0;
    /// Locations of the matrices that transform the object's positions and normals to the world; -1 if the shader
    /// doesn't use them.
    int place = -1, turn = -1;
    std::vector<Parameter> parameters;

    /// Returns null if the shader has an error. `message` then contains the compiler's output, with the shader's file
    /// names and line numbers.
    static std::unique_ptr<GlProgram> Compile(const Shader& shader, int pass, uint64_t variant,
                                              std::shared_ptr<GlShared> shared, std::string& message);
    ~GlProgram();

    /// Sets all parameters for a draw. The block's values take precedence over the material's, and those over the
    /// global ones.
    void Apply(const Material& material, const Block* block, const Block& globals);

private:
    void Set(Parameter& parameter, const Block& source, const Block::Value& value);
    /// Sets a parameter that the block doesn't contain, from the material, the global values or the shader's defaults.
    void SetUsual(Parameter& parameter, const Material& material, const Block& globals);

    std::shared_ptr<GlShared> shared;
    const Material* lastMaterial = nullptr;
    uint64_t materialVersion = 0, globalsVersion = 0, blockVersion = 0;
    /// Indexes of the parameters that the last draw's block has set.
    std::vector<int> overridden;
};

/// The compiled programs of a shader, by pass and keywords.
struct GlShader final : Shader::Compiled {
    explicit GlShader(std::shared_ptr<GlShared> shared) : shared(std::move(shared)) {}

    std::shared_ptr<GlShared> shared;
    struct PassPrograms {
        std::vector<std::pair<uint64_t, std::shared_ptr<GlProgram>>> variants;
        /// The last program that compiled without errors. Used in place of variants that don't compile.
        std::shared_ptr<GlProgram> good;
    };
    int version = 0;
    std::vector<PassPrograms> passes;

    /// Returns the program for a variant and compiles it at first use. Null if no variant of the pass has ever
    /// compiled.
    GlProgram* Find(const Shader& shader, int pass, uint64_t variant);

private:
    /// Programs from before the shader was reloaded. Used while the new source has errors.
    std::vector<PassPrograms> previous;
};

}  // namespace Engine

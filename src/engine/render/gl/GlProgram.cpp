/*
 * Turns shader passes into linked OpenGL programs and feeds them their parameter values before a
 * draw. GlShader::Find looks up a variant by its keyword bits, compiles it through
 * GlProgram::Compile at first use and falls back to an earlier working program on errors. Compile
 * assembles the text of both stages, links them and lists the active uniforms as parameters. Apply
 * then compares versions and resends only what may have changed, through SetUsual and Set.
 * Compiling and applying need a current context, whereas the destructor only queues the program's
 * name under the shared lock.
 */
#include "engine/render/gl/GlProgram.h"

#include <epoxy/gl.h>

#include <bit>

#include "engine/base/Log.h"

namespace Engine {
namespace {
constexpr std::string_view Head = "#version 450 core\n";
// VARYING lets the pass's common lines, which go into both stages, declare an interface variable
// once: "VARYING vec3 n;" is an output here and an input in the fragment stage.
constexpr std::string_view VertexHead =
    "#define VERTEX 1\n"
    "#define VARYING out\n"
    "layout(location = 0) in vec3 vertexPosition;\n"
    "layout(location = 1) in vec3 vertexNormal;\n"
    "layout(location = 2) in vec2 vertexUv;\n"
    "layout(location = 3) in vec4 vertexColor;\n";
constexpr std::string_view FragmentHead = "#define FRAGMENT 1\n#define VARYING in\n";

void AddLines(std::string& text, const std::vector<Shader::Line>& lines) {
    Shader::Line expected{-1, 0, {}};
    for (auto& line : lines) {
        if (line.file != expected.file || line.number != expected.number)
            text += "#line " + std::to_string(line.number) + " " + std::to_string(line.file) + "\n";
        text += line.text;
        text += '\n';
        expected = {line.file, line.number + 1, {}};
    }
}

/// Replaces file numbers in compiler messages with file names. Mesa writes "0:12(3): error: …", other drivers "0(12)".
std::string WithFileNames(const std::string& message, const Shader& shader) {
    // With "a.shader" as file 0, "0:12(3): error" becomes "\n  a.shader:12(3): error". Lines that
    // don't start with a number followed by ':' or '(' keep their text, and empty lines are
    // dropped.
    std::string result;
    for (size_t begin = 0; begin < message.size();) {
        size_t end = std::min(message.find('\n', begin), message.size());
        std::string line = message.substr(begin, end - begin);
        begin = end + 1;
        size_t digits = line.find_first_not_of("0123456789");
        if (digits && digits != line.npos && (line[digits] == ':' || line[digits] == '(')) {
            size_t file = std::stoul(line.substr(0, digits));
            // A number that isn't one of the shader's files stays as it is.
            if (file < shader.Files().size()) line = shader.Files()[file] + line.substr(digits);
        }
        if (!line.empty()) result += "\n  " + line;
    }
    return result;
}

// Works for shaders and programs alike, since the query functions of both have the same
// signatures.
std::string Complaint(GLuint name, decltype(glGetShaderiv) get, decltype(glGetShaderInfoLog) read) {
    GLint length = 0;
    get(name, GL_INFO_LOG_LENGTH, &length);
    // The reported length includes the terminating null and is 0 if there is no log. The text is
    // cut at the first null afterwards.
    std::string text(size_t(std::max(length, 1)), 0);
    read(name, length, nullptr, text.data());
    text.resize(text.find('\0') == text.npos ? text.size() : text.find('\0'));
    return text;
}

GLuint CompileStage(const Shader& shader, const Shader::Pass& pass, uint64_t variant, GLenum stage,
                    std::string& message) {
    // GLSL accepts only comments and white space before #version, so the keyword defines must
    // follow it.
    std::string text(Head);
    for (size_t i = 0; i < shader.Keywords().size(); ++i) {
        // Bit i of the variant switches keyword i on: variant 5, binary 101, defines keywords 0
        // and 2.
        if (variant >> i & 1) text += "#define " + shader.Keywords()[i].Text() + " 1\n";
    }
    text += stage == GL_VERTEX_SHADER ? VertexHead : FragmentHead;
    AddLines(text, pass.common);
    AddLines(text, stage == GL_VERTEX_SHADER ? pass.vertex : pass.fragment);

    GLuint name = glCreateShader(stage);
    const char* start = text.c_str();
    glShaderSource(name, 1, &start, nullptr);
    glCompileShader(name);
    GLint good = 0;
    glGetShaderiv(name, GL_COMPILE_STATUS, &good);
    if (good) return name;
    // The log belongs to the shader object, so it has to be read before the deletion.
    message += WithFileNames(Complaint(name, glGetShaderiv, glGetShaderInfoLog), shader);
    glDeleteShader(name);
    return 0;
}

bool IsTexture(GLenum type) {
    switch (type) {
        case GL_SAMPLER_2D:
        case GL_SAMPLER_3D:
        case GL_SAMPLER_CUBE:
        case GL_SAMPLER_2D_SHADOW:
            return true;
        default:
            return false;
    }
}
}  // namespace

std::unique_ptr<GlProgram> GlProgram::Compile(const Shader& shader, int pass, uint64_t variant,
                                              std::shared_ptr<GlShared> shared, std::string& message) {
    const Shader::Pass& source = shader.Passes()[size_t(pass)];
    GLuint vertex = CompileStage(shader, source, variant, GL_VERTEX_SHADER, message);
    // Compiled even if the vertex stage failed, so that the message lists the errors of both
    // stages at once.
    GLuint fragment = CompileStage(shader, source, variant, GL_FRAGMENT_SHADER, message);
    auto program = std::make_unique<GlProgram>();
    // Needed before any return, because the destructor locks `shared` even for a program that
    // failed to link.
    program->shared = std::move(shared);
    program->name = glCreateProgram();
    GLint good = 0;
    if (vertex && fragment) {
        glAttachShader(program->name, vertex);
        glAttachShader(program->name, fragment);
        glLinkProgram(program->name);
        glGetProgramiv(program->name, GL_LINK_STATUS, &good);
        if (!good) message += WithFileNames(Complaint(program->name, glGetProgramiv, glGetProgramInfoLog), shader);
    }
    // An attached shader is only marked for deletion and lives as long as the program needs it.
    // Deleting 0, the result of a failed stage, does nothing.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    if (!good) return nullptr;

    GLint count = 0;
    glGetProgramiv(program->name, GL_ACTIVE_UNIFORMS, &count);
    int units = 0;
    for (GLint i = 0; i < count; ++i) {
        char text[256];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program->name, GLuint(i), sizeof text, nullptr, &size, &type, text);
        GLint location = glGetUniformLocation(program->name, text);
        // OpenGL reports an array as "weights[0]", while materials and blocks are searched for the
        // plain "weights".
        std::string_view plain = std::string_view(text).substr(0, std::string_view(text).find('['));
        // Active uniforms without a location, such as members of uniform blocks, can't be set one
        // by one.
        if (location < 0) continue;
        // The two object matrices stay out of `parameters`, so Apply never touches them.
        if (plain == "_ObjectToWorld") {
            program->place = location;
            continue;
        }
        if (plain == "_NormalToWorld") {
            program->turn = location;
            continue;
        }
        Parameter parameter{plain, location, type, size};
        if (IsTexture(type)) {
            parameter.unit = units++;
            // Units are numbered from 0 in the order of the samplers. The assignment is part of
            // the program's state, so once is enough; later only `texture` changes.
            glProgramUniform1i(program->name, location, parameter.unit);
        }
        program->parameters.push_back(std::move(parameter));
    }
    return program;
}

GlProgram::~GlProgram() {
    std::lock_guard guard(shared->lock);
    shared->deadPrograms.push_back(name);
}

// Converts a value to the uniform's type where that is possible. Combinations that don't fit are
// ignored, and the uniform keeps what it had.
void GlProgram::Set(Parameter& parameter, const Block& source, const Block::Value& value) {
    if (parameter.unit >= 0) {
        // Only remembers the texture; binding it to the unit is left to the user of `parameters`.
        if (value.type == Block::Value::Texture) parameter.texture = source.TextureOf(value);
        return;
    }
    if (value.type == Block::Value::Texture) return;
    const float* numbers = source.Numbers(value);
    // Neither reads past the given values nor writes past the uniform's array: 8 values for an
    // array of 4 send 4.
    int count = std::min<int>(parameter.size, value.count);
    // Declared out here because `numbers` may point to it until the end of the method.
    float converted;
    if (value.type == Block::Value::Int) {
        // Integers are stored as the bits of a float, so a normal conversion would yield a wrong
        // number.
        int number = std::bit_cast<int>(*numbers);
        if (parameter.type == GL_INT || parameter.type == GL_BOOL)
            return glProgramUniform1i(name, parameter.location, number);
        if (parameter.type == GL_UNSIGNED_INT) return glProgramUniform1ui(name, parameter.location, GLuint(number));
        converted = float(number);
        numbers = &converted;
        count = 1;
    }
    // Floats per element. An integer that was converted above counts as 1.
    int given = value.type == Block::Value::Vector ? 4 : value.type == Block::Value::Matrix ? 16 : 1;
    switch (parameter.type) {
        case GL_INT:
        case GL_BOOL:
            return glProgramUniform1i(name, parameter.location, Saturate<int>(double(*numbers)));
        case GL_FLOAT:
            if (given == 1) return glProgramUniform1fv(name, parameter.location, count, numbers);
            return glProgramUniform1f(name, parameter.location, *numbers);
        case GL_FLOAT_VEC2:
            if (given >= 4) glProgramUniform2fv(name, parameter.location, 1, numbers);
            return;
        case GL_FLOAT_VEC3:
            if (given >= 4) glProgramUniform3fv(name, parameter.location, 1, numbers);
            return;
        case GL_FLOAT_VEC4:
            if (given == 4) return glProgramUniform4fv(name, parameter.location, count, numbers);
            // A single number fills all four components: 0.5 becomes (0.5, 0.5, 0.5, 0.5).
            if (given == 1) glProgramUniform4f(name, parameter.location, *numbers, *numbers, *numbers, *numbers);
            return;
        case GL_FLOAT_MAT4:
            if (given == 16) glProgramUniformMatrix4fv(name, parameter.location, count, GL_FALSE, numbers);
            return;
        default:
            return;
    }
}

void GlProgram::SetUsual(Parameter& parameter, const Material& material, const Block& globals) {
    // The first source that contains the name wins, and the later ones aren't asked.
    for (const Block* source : {static_cast<const Block*>(&material), &globals, &material.GetShader().Defaults()}) {
        if (const Block::Value* value = source->Find(parameter.name)) return Set(parameter, *source, *value);
    }
    // Drops the texture of an earlier material, which would otherwise stay assigned and alive.
    if (parameter.unit >= 0) {
        parameter.texture = nullptr;
        return;
    }
    // "…_ST" is the tiling of a texture. By default, textures are neither scaled nor shifted.
    bool tiling = parameter.type == GL_FLOAT_VEC4 && parameter.name.Text().ends_with("_ST");
    static constexpr float Nothing[16] = {}, AsItIs[4] = {1, 1, 0, 0};
    switch (parameter.type) {
        case GL_FLOAT_VEC4:
            return glProgramUniform4fv(name, parameter.location, 1, tiling ? AsItIs : Nothing);
        case GL_FLOAT_VEC3:
            return glProgramUniform3fv(name, parameter.location, 1, Nothing);
        case GL_FLOAT_VEC2:
            return glProgramUniform2fv(name, parameter.location, 1, Nothing);
        case GL_FLOAT:
            return glProgramUniform1f(name, parameter.location, 0);
        case GL_INT:
        case GL_BOOL:
            return glProgramUniform1i(name, parameter.location, 0);
        default:
            return;
    }
}

// Takes one of three ways: nothing changed, only the block changed, or the material or the global
// values changed. The block's values come last in each case, so they replace the usual ones.
void GlProgram::Apply(const Material& material, const Block* block, const Block& globals) {
    bool same =
        lastMaterial == &material && materialVersion == material.Version() && globalsVersion == globals.Version();
    // 0 stands for no block, and an empty block is treated the same.
    uint64_t wanted = block && !block->Empty() ? block->Version() : 0;
    if (same && wanted == blockVersion) return;
    if (!same) {
        for (auto& parameter : parameters) SetUsual(parameter, material, globals);
        lastMaterial = &material;
        materialVersion = material.Version();
        globalsVersion = globals.Version();
    } else {
        // Undoes the last block. If it had set two of ten parameters, only those two get their
        // usual values back.
        for (int index : overridden) SetUsual(parameters[size_t(index)], material, globals);
    }
    overridden.clear();
    blockVersion = wanted;
    // `block` may be null here, so this has to precede the loop.
    if (!wanted) return;
    for (size_t i = 0; i < parameters.size(); ++i) {
        const Block::Value* value = block->Find(parameters[i].name);
        if (!value) continue;
        Set(parameters[i], *block, *value);
        overridden.push_back(int(i));
    }
}

// The result belongs to this object and may go away after later reloads, so callers should ask
// again for each use.
GlProgram* GlShader::Find(const Shader& shader, int pass, uint64_t variant) {
    if (version != shader.Version()) {
        version = shader.Version();
        // An empty list isn't moved, so it can't displace programs that were kept earlier.
        if (!passes.empty()) previous = std::move(passes);
        passes = std::vector<PassPrograms>(shader.Passes().size());
    }
    if (pass < 0 || size_t(pass) >= passes.size()) return nullptr;
    PassPrograms& programs = passes[size_t(pass)];
    for (auto& [keywords, program] : programs.variants) {
        // A null entry marks a variant that failed. It gets the pass's last good program, even if
        // that has other keywords.
        if (keywords == variant) return program ? program.get() : programs.good.get();
    }
    std::string message;
    std::shared_ptr<GlProgram> program = GlProgram::Compile(shader, pass, variant, shared, message);
    if (program) {
        programs.good = program;
    } else {
        // The reloaded shader may have more passes than before, hence the check of the index.
        if (!programs.good && size_t(pass) < previous.size()) programs.good = previous[size_t(pass)].good;
        Log(LogLevel::Error, "Shader " + shader.Name() + " has an error" +
                                 (programs.good ? "; the last good variant stays in use" : "") + message);
    }
    // Failures are recorded too. Otherwise each draw would compile the variant and log the error
    // again, until the next reload.
    programs.variants.emplace_back(variant, program);
    return program ? program.get() : programs.good.get();
}

}  // namespace Engine

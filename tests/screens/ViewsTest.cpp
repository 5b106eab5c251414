#include <gmock/gmock.h>

#include "engine/ui/MakeView.h"
#include "support/LogLines.h"

// Every layout file of the game belongs to a view and misspells none of its fields and properties.
TEST(Views, AreMadeAsTheirFilesSay) {
    Engine::World world({.content = "content"});
    auto& log = Support::LogLines::Of(world);
    for (auto& file : std::filesystem::directory_iterator("content/views")) {
        const std::string name = file.path().stem();
        if (!Engine::ComponentType::Find(name)) {
            ADD_FAILURE() << "no view is called " << name << ", or RegisterComponents doesn't name it";
            continue;
        }
        Engine::MakeView(name);
        EXPECT_THAT(log.Take(), testing::IsEmpty()) << name;
    }
}

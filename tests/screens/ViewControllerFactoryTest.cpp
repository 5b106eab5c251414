/*
 * Checks that the factory can make pages whose constructor starts with the screen services as well
 * as pages that take only their own arguments.
 */
#include "screens/ScreenTest.h"

using namespace Stratolance;

namespace {
struct PageWithoutServices {
    PageWithoutServices(std::string title, std::unique_ptr<int> amount)
        : title(std::move(title)), amount(std::move(amount)) {}
    std::string title;
    std::unique_ptr<int> amount;
};
struct PageWithServices : PageWithoutServices {
    PageWithServices(const ScreenServices& services, std::string title, std::unique_ptr<int> amount)
        : PageWithoutServices(std::move(title), std::move(amount)), services(services) {}
    ScreenServices services;
};
}  // namespace

TEST_F(ScreenTest, PagesGetTheirArgumentsWithAndWithoutServices) {
    // The title is a constant that both calls share, while each amount can only be moved, so Make
    // has to forward both kinds of argument.
    const std::string title = "Hangar";
    const auto plain = factory.Make<PageWithoutServices>(title, std::make_unique<int>(3));
    EXPECT_EQ(plain->title, "Hangar");
    EXPECT_EQ(*plain->amount, 3);
    const auto served = factory.Make<PageWithServices>(title, std::make_unique<int>(4));
    EXPECT_EQ(served->title, "Hangar");
    EXPECT_EQ(*served->amount, 4);
    EXPECT_EQ(served->services.requestors, &requestors);
}

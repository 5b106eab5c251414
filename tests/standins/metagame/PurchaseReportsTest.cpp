/*
 * Checks how the key that a store sends with a payment report is compared with the server's key.
 * Report builds a complete request for the fixture's player and returns only the status: 200 if
 * the key was accepted, 401 if not.
 */
#include "standins/metagame/PurchaseReports.h"

#include "standins/metagame/Support.h"

namespace Stratolance::Local {
namespace {

struct PurchaseReportsTest : MetagameTest {
    /// Returns the HTTP status for a store that reports a payment.
    int Report(const std::string& keyOfServer, const std::string& keyOfStore) {
        // A new transaction for each call, so that no report repeats an earlier payment.
        const Engine::Json receipt{{"product_id", "hardpack1"}, {"transaction_id", Engine::NewUuid()}};
        const Engine::Json report{{"verified_receipt", receipt}, {"payload", {{"playerId", client.playerId}}}};
        return TakePurchaseReport(*metagame, keyOfServer,
                                  {.method = "PUT",
                                   .path = "/iap",
                                   .headers = {{"Authorization", "Basic " + Engine::Base64(keyOfStore)}},
                                   .body = Engine::JsonText(report)})
            .status;
    }

    Client client = NewPlayer();
};

TEST_F(PurchaseReportsTest, LineBreaksAroundTheKeyDoNotCount) {
    for (const char* file : {"shop:secret", "shop:secret\n", "shop:secret\r\n", " shop:secret \n\n"}) {
        for (const char* sent : {"shop:secret", "shop:secret\n", "shop:secret\r"}) {
            EXPECT_EQ(Report(file, sent), 200) << file << sent;
        }
        EXPECT_EQ(Report(file, file), 200) << file;
        // Whitespace is ignored only around the key: the space within "shop:sec ret" makes it a
        // different key.
        for (const char* wrong : {"shop:secre", "shop:", "shop:sec ret", "", "\n"}) {
            EXPECT_EQ(Report(file, wrong), 401) << file << wrong;
        }
    }
}

TEST_F(PurchaseReportsTest, AnEmptyKeyLetsNobodyIn) {
    // A key of nothing but a line break counts as empty, and is refused even if both sides agree.
    for (const char* file : {"", "\n"}) {
        for (const char* sent : {"", "\n"}) EXPECT_EQ(Report(file, sent), 401);
    }
}

}  // namespace
}  // namespace Stratolance::Local

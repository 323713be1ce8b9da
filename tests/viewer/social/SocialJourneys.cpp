/*
 * Plays longer stretches of the social part together with the economy: friends, invitations, gifts
 * and wishes. Tests set what the fake Facebook answers, perform script states and tap rows as a
 * player would, then compare what the tables show, what was posted and what the economy holds.
 * Reloading the project stands in for a restart; where no save comes before it, the code must have
 * saved by itself. takePosts() also empties its record, so a later check sees just the newer
 * posts.
 */
#include "tests/viewer/social/SocialScene.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/core/services/IItems.h"
#include "viewer/social/esocial/GESocial.h"

namespace tessarine::viewer::social {
namespace {

using namespace test;
using namespace testing;

/// With the real economy: 100 coins, a collection of the items 10 and 11, and the item 12, which is sent for 30 coins.
class SocialJourney : public SocialScene {
protected:
    // The gift tests count from these figures: 100 coins, a price of 30 and a stock of 5. The
    // attributes are handed on to the scene, where a test sets a gift limit or the table for
    // received gifts.
    void begin(const std::string& attributes = {}) {
        SocialScene::begin(R"(<obj type="economics" id="3" items="60" esocial="1" begRes1="100" dExp2="0,0,1000">
                                  <collection name="9" items="10,11"/><item nm="12" res1="30" begnum="5" gift="0" gift_t="2"/>
                              </obj><obj type="eitems" id="60" economics="3"/>)",
                           attributes);
    }
    IEconomy& economy() { return object<IEconomy>(Economy); }
    // Position 0 is item 10 and position 1 is item 11, as in the items attribute. A position that
    // does not exist throws.
    int collected(std::size_t position) { return economy().holdings().at(0).items.at(position).count; }
    /// What is not saved is lost when the economy reads the options again.
    void reloadGame() {
        (void)options().save(nullptr, CloudSave::No, "test");
        game().reloadProject();
        ASSERT_TRUE(settle());
    }
    // A friend who has been sent a gift leaves the window's list, so repeating the same steps
    // reaches Bob, then Cy, then Ann. The gift and the friend have to be chosen before gift_send.
    void sendPaidGiftToFirstFriend() {
        perform("refresh_gifts");
        tapRow(*this, Gifts, 0);
        object<GTable>(WindowFriends).moveCursor(0, 0, false);
        perform("gift_send");
    }
};

TEST_F(SocialJourney, AFailureAfterARefusedLoginIsToldAndCanBeTriedAgain) {
    begin();
    facebook.answers["GET me/friends"] = people("ann Ann 0", false);
    facebook.acceptsLogin = false;
    perform("friends");
    facebook.acceptsLogin = true;
    // The refused login may have fired the hook already, so the new failure is measured against
    // the count so far.
    const int before = fired("nst_err_task");
    facebook.failures["GET me/friends"] = 1;
    perform("retry");
    EXPECT_EQ(fired("nst_err_task"), before + 1);
    facebook.failures.clear();
    perform("retry");
    EXPECT_THAT(shownIn(Friends), HasSubstr("Ann"));
}

TEST_F(SocialJourney, FriendsAreListedInvitedAndAnnouncedThroughTimeOutsAndAnExpiredLogin) {
    begin();
    // The request for the friends stays open until a frame of 30 seconds makes it time out. The
    // answer is then allowed, so that retry can finish the same task.
    facebook.unanswered = {"GET me/friends"};
    perform("friends_inst");
    EXPECT_TRUE(object(Activity).visible);
    frame(30'000);
    EXPECT_EQ(options().getPlayerStr("esocial1.err_task") + options().getPlayerStr("esocial1.err_code"), "44");
    facebook.unanswered.clear();
    perform("retry");
    EXPECT_THAT(shownIn(Friends), MatchesRegex("Bob [2-9] Cy 1 Ann 1"));
    EXPECT_FALSE(object(Activity).visible);

    // The permission to publish comes only with this answer, so the story has to be preceded by
    // asking for it.
    facebook.permissionsAfterAsking = R"({"data":[{"permission":"user_friends","status":"granted"},
                                                  {"permission":"publish_actions","status":"granted"}]})";
    object<ISocialLayer>(Layer).stPostStory({"reach", "level", "http://level"}), run();
    EXPECT_THAT(takePosts(), ElementsAre("ask", "POST me/:reach?"));

    perform("friends_not_inst");
    tapRow(*this, Invitable, 0);
    tapRow(*this, Invitable, 1);
    // Decoded, the answer reads to[0]=di and to[1]=ed, the two friends tapped above.
    facebook.answers["apprequests"] = "done?to%5B0%5D=di&to%5B1%5D=ed";
    perform("invite");
    EXPECT_EQ(lastSent("to"), "di,ed");
    EXPECT_THAT(events, Contains(StartsWith("invite_sent network=0 invited_id=ed initiator_id=me")));
    // Ed, who was invited above, now turns up among the friends and is announced as having joined.
    // The reload checks that this is remembered, as a second announcement would add another
    // invite_success.
    facebook.answers["GET me/friends"] = people("ed Ed 0", true);
    perform("friends_inst");
    EXPECT_EQ(textOf(JoinedName), "Ed");
    perform("next_inv");
    reloadGame();
    perform("friends_inst");
    EXPECT_EQ(shownIn(Friends), "Ed 1");
    EXPECT_THAT(events, Contains(StartsWith("invite_success")).Times(1));

    facebook.answers["stream.publish"] = "done?post_id=1";
    perform("wish", "10");
    EXPECT_EQ(events.back(), "social_share_accept network=0");

    // Earlier calls are cleared so that the next check sees just this chain. The failed GET me has
    // to end it before the friends are asked for.
    facebook.takeCalls();
    facebook.answers["GET me"] = R"({"error":{"type":"OAuthException"}})";
    perform("friends");
    EXPECT_THAT(facebook.takeCalls(), ElementsAre("GET me"));
    EXPECT_EQ(options().getPlayerStr("esocial1.err_code") + object(Facebook).getParam("fb_login"), "80");
}

TEST_F(SocialJourney, AGiftIsPaidOnceAndTheDailyLimitEndsAtMidnight) {
    // Months count from 0 and years from 1900, so this is 23:50 on 15 June 2021 in local time. The
    // -1 leaves it to mktime to work out daylight saving.
    std::tm evening{.tm_min = 50, .tm_hour = 23, .tm_mday = 15, .tm_mon = 5, .tm_year = 121, .tm_isdst = -1};
    clock.start = std::mktime(&evening);
    begin(R"(gift_max="2")");
    perform("friends_inst");
    sendPaidGiftToFirstFriend();
    EXPECT_EQ(economy().res1(), 70);
    EXPECT_EQ(shownIn(WindowFriends), "Cy 1 Ann 1");
    // This one goes to Cy and reaches gift_max, which fires the hook.
    sendPaidGiftToFirstFriend();
    EXPECT_EQ(fired("nst_many_gifts"), 1);

    // Nothing else saves before a kill.
    game().reloadProject();
    ASSERT_TRUE(settle());
    perform("friends_inst");
    // The reloaded game must still know that two gifts were sent and paid for. The third attempt
    // posts nothing, and the coins stand at 100 - 2 * 30 = 40.
    sendPaidGiftToFirstFriend();
    EXPECT_THAT(takePosts(), ElementsAre("POST bob/apprequests", "POST cy/apprequests"));
    EXPECT_EQ(economy().res1(), 40);
    // Eleven minutes after 23:50 it is 00:01, so counting starts again and Ann's gift is the first
    // of the new day.
    clock.elapsedMs += 11 * 60'000;
    sendPaidGiftToFirstFriend();
    EXPECT_THAT(takePosts(), ElementsAre("POST ann/apprequests"));
    EXPECT_EQ(counterValue(*this, Sent), 1);
    EXPECT_EQ(economy().items()->getItemCount(12), 5) << "those that were sent were bought for it";
}

TEST_F(SocialJourney, ReceivedGiftsAreTakenByDialogAndByListAndKept) {
    begin();
    putInInbox({"3,ann,10,11", "1,12"});
    perform("check_requests");
    EXPECT_EQ(textOf(SenderName), "Ann");
    perform("next_gift");
    perform("next_gift");
    EXPECT_EQ(textOf(SenderName), "Bob");
    EXPECT_THAT(takePosts(), ElementsAre("DELETE r0", "DELETE r1"));
    // Nothing else saves before a kill.
    step(1000);
    game().reloadProject();
    ASSERT_TRUE(settle());
    // Ann's gift brought one each of 10 and 11, and Bob's added one to the stock of 5.
    EXPECT_THAT((std::array{collected(0), collected(1), economy().items()->getItemCount(12)}), ElementsAre(1, 1, 6));

    // The first two requests are deleted without adding a row. The other two bring three rows, as
    // the last one carries item 10 twice.
    putInInbox({"0", "4", "1,11", "1,10,10"});
    set(Layer, {{"giftreceivetable", "26"}, {"giftreceiveitem", "46"}}, "check_requests"), run();
    EXPECT_EQ(shownIn(Received), "text11 text10 text10");
    // The tapped row belongs to the request with two items, so both are taken and both rows go:
    // the 1 from before plus 2 makes 3.
    tapRow(*this, Received, 2), run();
    EXPECT_EQ(shownIn(Received), "text11");
    EXPECT_EQ(collected(0), 3);
    EXPECT_THAT(takePosts(), ElementsAre("DELETE r0", "DELETE r1", "DELETE r3"));
    EXPECT_FALSE(host.exitCode);
}

TEST_F(SocialJourney, TheRequestOfATakenGiftIsDeletedAlsoAfterOtherDeletionsWereCancelled) {
    begin(R"(giftreceivetable="26" giftreceiveitem="46")");
    putInInbox({"0", "4", "1,11"});
    // With r0 unanswered, r1 is still waiting when cancel comes. The deletion for the taken gift
    // then goes out ahead of r1, which must follow and not be forgotten.
    facebook.unanswered = {"DELETE r0"};
    perform("check_requests");
    perform("cancel");
    tapRow(*this, Received, 0), run();
    EXPECT_THAT(takePosts(), ElementsAre("DELETE r0", "DELETE r2", "DELETE r1"));
}

TEST_F(SocialJourney, AGiftThatIsTakenWhileTheListIsAskedForTwiceComesOnce) {
    begin(R"(giftreceivetable="26" giftreceiveitem="46")");
    putInInbox({"1,11"});
    perform("check_requests");
    // This second request for the list stays open while the gift is taken, so its late answer
    // still names r0. Listing it again would let the player take the same gift twice.
    facebook.unanswered = {"GET me/apprequests"};
    perform("check_requests");
    tapRow(*this, Received, 0), run();
    perform("check_requests");
    facebook.answerLate(), run();
    EXPECT_THAT(takePosts(), Contains("DELETE r0"));
    putInInbox({});
    facebook.answerLate(), run();
    EXPECT_EQ(shownIn(Received), "");
}

TEST_F(SocialJourney, WishesAreAddedSharedAndRemovedInOrder) {
    begin();
    facebook.answers["stream.publish"] = "done?post_id=1";
    perform("wish_table", "10");
    perform("wish", "20");
    EXPECT_EQ(lastSent("attachment"), R"({"description":"text5 text20"})");
    perform("wish_table", "11");
    perform("wish_table", "12");
    // No row has been chosen yet, so nothing is removed; after the tap the same state takes out
    // item 10. Item 20 was shared without entering the list.
    perform("remove_gift");
    tapRow(*this, Wishes, 0);
    perform("remove_gift");
    EXPECT_EQ(options().getPlayerStr("public.colWishList"), "11, 12");
    EXPECT_EQ(rowCount(*this, Wishes) + rowCount(*this, MoreWishes), 4);

    options().addPlayer("Me");
    options().addPlayer("Other");
    // Other is now the current player and has a single wish. A removal must not fall on his list
    // because of what was chosen for the player before him.
    options().setPlayerStr("public.colWishList", "10");
    perform("remove_gift");
    EXPECT_EQ(options().getPlayerStr("public.colWishList"), "10");
    options().selectPlayer(0);

    reloadGame();
    EXPECT_EQ(object<GTable>(Wishes).cellOfIndex(1)->image.res(), 12);
    perform("wish_all");
    EXPECT_EQ(lastSent("attachment"), R"({"description":"text5 text11,  text12"})");
    // Clearing the posts here lets the next check show that wish_all_google sends nothing to
    // Facebook.
    takePosts();
    perform("wish_all_google");
    EXPECT_THAT(takePosts(), IsEmpty());
    EXPECT_THAT(events.back(), StartsWith("fb_share"));
}

} // namespace
} // namespace tessarine::viewer::social

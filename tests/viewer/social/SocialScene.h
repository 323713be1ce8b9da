/*
 * Builds the layout and the Facebook answers that the social tests share, and gives short ways to
 * drive the layer and read results. The constructor fills in the friends, begin loads one layout
 * from the given parts, and perform then sends a state and lets the rig run. Results come back as
 * drawn words, as logged calls or as the parameters of the latest call. Answers can be replaced in
 * a test, before the state that reads them.
 */
#pragma once

#include "tests/support/online/FakeFacebook.h"
#include "tests/support/online/FakeGameService.h"
#include "tests/viewer/social/SocialTesting.h"
#include "viewer/widgets/basic/text/GText.h"

namespace tessarine::test {

/// A social layer with all its windows side by side, on a Facebook where Ann, Bob and Cy play and Di and Ed do not.
class SocialScene : public testing::Test, public OnlineRig {
protected:
    // These values are written out as numbers in the layout of begin, for example friends="20" and
    // economics="3", so a new entry must not shift the others. The range from Friends to
    // RandomFriends also drives tables.
    enum Id {
        Layer = 1,
        Facebook,
        Economy,
        Cloud,
        GameCenter,
        Activity,
        Sent,
        JoinedName,
        SenderName,
        Friends = 20,
        Invitable,
        Recipients,
        WindowFriends,
        Gifts,
        RowGifts,
        Received,
        Wishes,
        MoreWishes,
        Board,
        RandomFriends
    };

    SocialScene() {
        facebook.answers["GET me"] = R"({"id":"me","name":"Me"})";
        facebook.answers["GET me/friends"] = people(R"(ann Ann 100,bob Bob 3000,cy Cy 100)", true);
        facebook.answers["GET me/invitable_friends"] = people("di Di 0,ed Ed 0", false);
    }

    /// From entries of id, name and experience.
    static std::string people(std::string_view entries, bool installed) {
        // The entry bob Bob 3000 becomes the id bob, the name Bob X and a score of 3000. The
        // tables show the first name, so the X would betray a use of the full one. The application
        // id 77 matches the appID in begin. An entry needs its three words, since they are read
        // without a check.
        std::string list;
        for (const std::string_view entry : viewer::strTok(entries, ",")) {
            const auto words = viewer::strTok(entry, " ");
            list += viewer::formatText(
                R"(%s{"id":"%s","name":"%s X","first_name":"%s","installed":%d,"scores":{"data":[{"score":%d,"application":{"id":"77"}}]}})",
                list.empty() ? "" : ",", std::string(words[0]).c_str(), std::string(words[1]).c_str(),
                std::string(words[1]).c_str(), installed, viewer::toInt(words[2]));
        }
        return R"({"data":[)" + list + "]}";
    }

    /// `economy` is the object with the id 3, and whatever it needs.
    void begin(const std::string& economy, const std::string& attributes) {
        // The attributes go inside the opening tag of the layer, while the economy is added as
        // further objects at the end. The ids from 40 on belong to the row templates and their
        // parts.
        load(
            R"(<obj type="esocial" id="1" facebook="2" economics="3" activity="6" gift_cnt="7" invite_n="8" namegetgift="9"
                    friends="20" friendsnotinst="21" tblcolgift="22" frtblwndgift="23" gitblwndgift="24" gitblwndgift2="25"
                    wishtbl="27" friendrandom="30" esocialfrienditem="40" itemcolgift="40" fritwndgift="40" giitwndgift="43"
                    invite_t="1" invite_m="2" gift_t="3" gift_m="4" wishtxt="5" )" +
            attributes + R"(><one_more_wishlist obj="28"/>)" +
            hooks({"nst_invite", "nst_err_task", "nst_many_gifts", "nst_many_gifts_fr"}) + R"(</obj>
                <obj type="facebook" id="2" appID="77" appSecr="hush"/><obj type="gamecenter" id="5" category="xp"/>
                <obj type="cloud" id="4" app="A" key="K" esocial="1" level="xp" recnum="2" table="29" lbtemplate="49" cloud_major="xp"/>
                <obj type="esocialfrienditem" id="40" esocial="1" name="41" cntLev="42">)" +
            text(41) + digits(42) + R"(</obj>
                <obj type="esocialgiftitem" id="43" esocial="1" name="44" cntprice="45">)" +
            text(44) + digits(45) + R"(</obj>
                <obj type="giftreceiveitem" id="46" esocial="1" item_txt="47" button="48">)" +
            text(47) + rowButton(48, R"(<nst obj="1" st="gift_receive"/>)") + "</obj>" + plain("leaderboardsitem", 49) +
            plain("image", Activity) + plain("counter", Sent) + text(JoinedName) + text(SenderName) + tables() +
            economy);
    }

    // The run after the state gives the fakes time to answer, so a test can check the outcome on
    // the next line.
    void perform(std::string_view state) { object(Layer).state(state), run(); }
    // The argument reaches the layer as its attribute param.
    void perform(std::string_view state, const std::string& argument) {
        set(Layer, {{"param", argument}}, state), run();
    }
    /// The texts that one table draws.
    std::string shownIn(int tableId) {
        // Draws the table in a frame of its own, so that the words of the other tables do not mix
        // in.
        media.render.startFrame();
        object(tableId).draw(media.render);
        media.render.endFrame();
        return words();
    }
    std::string textOf(int id) { return object(id).getParamStr("txt"); }
    /// What was sent to Facebook since the last time, without what was only read.
    std::vector<std::string> takePosts() {
        std::vector<std::string> calls = facebook.takeCalls();
        // Logins and reads are dropped, because a state may cause them on the way and the tests
        // compare exact lists.
        std::erase_if(calls, [](const std::string& call) { return call.starts_with("GET") || call == "login"; });
        return calls;
    }
    // Looks at the newest call of whatever kind, so a read made after the post would hide it.
    // There must have been a call.
    std::string lastSent(const std::string& parameter) { return facebook.calls.back().parameters[parameter]; }
    // The ids follow the position, r0 for the first entry, and Bob is the sender throughout,
    // whatever the data says. The data is put in unescaped, so it must not contain quotes.
    void putInInbox(const std::vector<std::string>& data) {
        std::string list;
        for (int number = 0; const std::string& each : data) {
            list += viewer::formatText(R"(%s{"id":"r%d","data":"%s","from":{"id":"bob"}})", list.empty() ? "" : ",",
                                       number, each.c_str());
            ++number;
        }
        facebook.answers["GET me/apprequests"] = R"({"data":[)" + list + "]}";
    }

    // Member initialisers run before the constructor's body, so the fake exists when the answers
    // are filled in there.
    FakeFacebook& facebook = add<FakeFacebook>();

private:
    static std::string tables() {
        std::string all;
        // Tables stand 70 apart, as wide as they are, so a tap hits just one: Gifts, 24, begins at
        // 280. Only Invitable allows several rows to be selected.
        for (int id = Friends; id <= RandomFriends; ++id)
            all += table(id, (id - Friends) * 70, id == Invitable ? R"(msel="1")" : "");
        return all;
    }
};

} // namespace tessarine::test

/*
 * Copies the answers of graph requests into the owner's parameter tree. People, requests and
 * groups are matched to stored elements by id, and fields that come empty leave the stored value
 * alone, so a sparse answer does not wipe what an earlier one brought. Requests are instead
 * rebuilt from scratch, and invitable friends first push out the friends who do not play. The
 * player and the friends share one routine for names, score and picture. The friends list is also
 * where sent requests are marked, so both writers must use the same ids.
 */
#include "viewer/social/facebook/FacebookTree.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"

namespace tessarine::viewer::social {
namespace {

using Keys = std::initializer_list<const char*>;

/// The elements of one tag in a list, by their ids.
class ElementsById {
public:
    // The index is built once and does not see later changes to the list made elsewhere, so it
    // should live no longer than one store. Of several elements with the same id, the first is
    // used.
    ElementsById(GData& list, const char* tag) : m_list(list), m_tag(tag) {
        for (const GDataPtr& element : list.findGroup(tag))
            m_elements.emplace(element->getStr("id"), element);
    }

    const GDataPtr& findOrAppend(const std::string& id) {
        // A new id gets an empty slot here, which is then filled with the same pointer that goes
        // into the list. An id that appears twice in one answer therefore updates one element. The
        // returned reference stays valid when the map grows.
        GDataPtr& element = m_elements[id];
        if (!element) {
            m_list.appendChild(element = std::make_shared<GData>(m_tag));
            element->setAttr("id", id);
        }
        return element;
    }

private:
    GData& m_list;
    const char* m_tag;
    std::unordered_map<std::string, GDataPtr> m_elements;
};

void copyField(GData& element, std::string_view key, const JsonView& value) {
    // A field that is missing or empty keeps its former value.
    if (!value.isEmpty())
        element.setAttr(key, value.text());
}

void copyFields(GData& element, const JsonView& object, Keys keys) {
    for (const char* key : keys)
        copyField(element, key, object[key]);
}

/// The members of "data" that have an id.
std::vector<JsonView> entriesOf(const JsonView& answer) {
    std::vector<JsonView> entries = answer["data"].items();
    // The id is the key in the list, and entries without one would all end up in the same element.
    std::erase_if(entries, [](const JsonView& entry) { return entry["id"].text().empty(); });
    return entries;
}

/// Each field is the name of an attribute, "=%s" and what follows the value.
void logElement(const char* heading, const GData& element, Keys fields) {
    if (!logEnabled())
        return;
    std::string line;
    for (const std::string_view field : fields) {
        // The field "score=%s, " has the key "score". Without a stored score it is logged as
        // "score=-1, ".
        const std::string_view key = field.substr(0, field.find('='));
        const char* missing = key == "installed" || key == "request" ? "0"
                              : key == "score" || key == "picture"   ? "-1"
                                                                     : "undefined";
        line += strReplaceAll(field, "%s", element.getStr(key, missing));
    }
    logMessage("\nGFacebook::%s: %s", heading, line.c_str());
}

} // namespace

bool FacebookTree::isOfThisApp(const JsonView& entry) const {
    const JsonView id = entry["application"]["id"];
    // The null test keeps an entry without an application from matching when the app id itself is
    // empty.
    return !id.isNull() && id.text() == m_session.app().id;
}

void FacebookTree::storePerson(const GDataPtr& element, const JsonView& person, const char* callback) const {
    copyFields(*element, person, {"id", "name", "first_name", "last_name"});
    if (!person["installed"].isEmpty())
        element->setValueInt("installed", person["installed"].isTrue());

    // The list may hold scores from other games, so only the first one of this application is
    // taken.
    const std::vector<JsonView> scores = person["scores"]["data"].items();
    const auto ours = std::ranges::find_if(scores, [this](const JsonView& score) { return isOfThisApp(score); });
    if (ours != scores.end() && !(*ours)["score"].isEmpty()) {
        element->setValueInt("score", (*ours)["score"].toInt());
        // Repeats the score as text: a score of 1200 also gives data="1200".
        element->setAttr("data", element->getStr("score"));
    }

    // The address is stored only once per element, so a refresh does not load the picture again. A
    // changed address is taken over only after the attribute has been cleared or the element
    // removed.
    if (const std::string url = person["picture"]["data"]["url"].text(); !url.empty() && !element->has("picture_url")) {
        element->setAttr("picture_url", url);
        m_owner.loadPicture(element, url);
        logMessage("\nGFacebook::%s: push url to load: %s", callback, url.c_str());
    }
}

void FacebookTree::storeMe(const JsonView& answer) const {
    if (answer.isNull())
        return;
    GData& tree = m_owner.params();
    // With no id stored yet, the comparison below falls back to the answer's own id, so a first
    // login clears nothing. A stored id 7 and an answer with id 8 do clear the element.
    GData& stored = tree.addChild("me", true);
    // Somebody else has logged in, and must not inherit a picture or an address.
    if (const std::string id = answer["id"].text(); !id.empty() && id != stored.getStr("id", id)) {
        m_owner.dropPicture(stored);
        stored.clearAttrs();
    }
    // storePerson needs the shared pointer and not the reference, so the element is fetched again.
    // The group cannot be empty, as addChild has just made sure of "me".
    storePerson(tree.findGroup("me").front(), answer, "onFBGetMe");
    copyFields(stored, answer, {"email"});
    stored.setValueInt64("updated_time", m_owner.engine().clock.now());
    logElement("onFBGetMe: me", stored,
               {"id=%s, ", "name=%s, ", "first_name=%s, ", "last_name=%s, ", "email=%s, ", "installed=%s, ",
                "score=%s, ", "data=%s, ", "picture_url=%s", "picture=%s"});
}

void FacebookTree::storeFriends(const JsonView& answer, bool invitable) const {
    GData& friends = m_owner.params().addChild("friends", true);
    // Returns before anything is removed or stamped, so an empty answer leaves the known friends
    // and the update times untouched.
    if (answer["data"].size() == 0)
        return;
    // Must come before the index is built. Otherwise the index would still hold the removed
    // friends, and updates would go to elements that are no longer in the list.
    if (invitable)
        removeFriendsWhoDoNotPlay(friends);
    // Each of the two queries has its own time, so refreshing one does not make the other look
    // fresh.
    friends.setValueInt64(invitable ? "invitable_updated_time" : "updated_time", m_owner.engine().clock.now());
    ElementsById known(friends, "friend");
    for (const JsonView& person : entriesOf(answer)) {
        const GDataPtr& element = known.findOrAppend(person["id"].text());
        storePerson(element, person, "onFBGetFriends");
        logElement("onFBGetFriends: friend", *element,
                   {"id=%s, ", "name=%s, ", "first_name=%s, ", "last_name=%s, ", "installed=%s, ", "score=%s, ",
                    "data=%s, ", "picture_url=%s, ", "picture=%s, ", "request=%s"});
    }
}

void FacebookTree::removeFriendsWhoDoNotPlay(GData& friends) const {
    // This copy keeps the elements alive while the list is emptied. Those that stay are put back
    // in their old order, including any with another tag. A removed friend loses its "request"
    // mark as well.
    const GDataGroup all = friends.children();
    friends.clearChildren();
    for (const GDataPtr& element : all) {
        if (element->tag() == "friend" && element->getInt("installed") == 0)
            m_owner.dropPicture(*element);
        else
            friends.appendChild(element);
    }
}

void FacebookTree::storeRequests(const JsonView& answer) const {
    // One that is no longer listed has been deleted, and its gift taken.
    m_owner.params().removeChildren("requests");
    // Starts out empty, so the index serves here only to merge ids that are repeated within the
    // answer.
    ElementsById known(m_owner.params().addChild("requests"), "request");
    for (const JsonView& request : entriesOf(answer)) {
        GData& element = *known.findOrAppend(request["id"].text());
        copyFields(element, request, {"data", "message", "created_time"});
        // Both parties are objects in the answer, and only their ids are kept: a "from" with id 5
        // becomes from="5".
        for (const char* party : {"from", "to"})
            copyField(element, party, request[party]["id"]);
        logElement("onFBGetRequests: request", element,
                   {"id=%s, ", "data=%s, ", "message=%s, ", "created_time=%s, ", "from=%s, ", "to=%s"});
    }
}

// Unlike the requests, groups that the answer no longer lists stay in the tree.
void FacebookTree::storeGroups(const JsonView& answer) const {
    ElementsById known(m_owner.params().addChild("groups", true), "group");
    for (const JsonView& group : entriesOf(answer)) {
        GData& element = *known.findOrAppend(group["id"].text());
        copyFields(element, group, {"name"});
        logElement("onFBGetGroups: group", element, {"id=%s, ", "name=%s, "});
    }
}

// Only a like for this application writes the flag. An answer without one leaves it as it was.
void FacebookTree::storeIsLike(const JsonView& answer) const {
    for (const JsonView& like : entriesOf(answer)) {
        if (isOfThisApp(like))
            m_owner.params().setValueInt("is_like", 1);
        logMessage("\nGFacebook::onFBGetIsLike: is_like=%d", m_owner.getParamInt("is_like"));
    }
}

void FacebookTree::markRequested(std::span<const std::string> ids, const char* callback) const {
    ElementsById known(m_owner.params().addChild("friends", true), "friend");
    for (const std::string& id : ids) {
        // A recipient who is not in the list yet gets an element with just an id and the mark,
        // which a later storeFriends finds by that id and completes.
        known.findOrAppend(id)->setValueInt("request", 1);
        logMessage("\nGFacebook::%s: complete. id = %s, request = %d", callback, id.c_str(), 1);
    }
}

} // namespace tessarine::viewer::social

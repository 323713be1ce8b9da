/*
 * Takes XML from text to elements and back, and checks what must survive and what is refused.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/formats/xml/XmlText.h"

namespace tessarine {
namespace {

TEST(XmlText, ReadingAndWritingChangesNothing) {
    const QByteArray text = R"(<?xml version="1.0" encoding="UTF-8"?>
<base z="1" a="&lt;&amp;&quot;&#10;&#9;" m="Привет 🙂">
    <b/>
    <a>two
lines</a>
    <b x=""/>
</base>
)";
    const auto root = parseXml(text);
    ASSERT_TRUE(root);
    // Line break and tab are escaped in the text because a bare one in an attribute is read as a
    // space.
    EXPECT_EQ(root->attribute("a"), "<&\"\n\t");
    EXPECT_EQ(toXml(*root), text);
}

TEST(XmlText, WhateverIsWrittenCanBeReadAgain) {
    XmlElement element("a");
    // QChar(1) and half a surrogate pair may not stand in XML and are left out. Windows-1251 has
    // neither 中 nor 🙂, yet both must come back.
    element.setAttribute("v", QString("я中🙂") + QChar(1) + QChar(0xD800) + '!');
    for (const char* encoding : {"UTF-8", "Windows-1251"}) {
        const auto read = parseXml(toXml(element, {.encoding = encoding}));
        ASSERT_TRUE(read) << encoding;
        EXPECT_EQ(read->attribute("v"), "я中🙂!");
    }
}

TEST(XmlText, RefusesMalformedText) {
    // Well formed, so its depth of 100,000 is the one reason to refuse it.
    const QByteArray deep = QByteArray("<a>").repeated(100'000) + QByteArray("</a>").repeated(100'000);
    for (const QByteArray& text : QByteArrayList{"", "<a><b/>", "<a></b>", "<a/><b/>", "<a x='1' x='2'/>", deep}) {
        XmlError error;
        EXPECT_FALSE(parseXml(text, &error)) << text.left(20).constData();
        EXPECT_FALSE(error.message.isEmpty());
    }
}

} // namespace
} // namespace tessarine

#include "URLSubs.h"

#include <gtest/gtest.h>

TEST(Addresses, AreCombined) {
    const struct {
        const char* Base;
        const char* Reference;
        const char* Result;
    } cases[] = {
        {"http://h/a/", "b.png", "http://h/a/b.png"},
        {"http://h/a/", "../b", "http://h/b"},
        {"http://h/a/", "../../../x", "http://h/x"},
        {"http://h", "/x.png", "http://h/x.png"},
        {"http://h/a/b", "/x", "http://h/x"},
        {"https://h/a", "//g/x", "https://g/x"},
        {"http://h/", "a/./././b", "http://h/a/b"},
        {"file:///c/a/", "../b", "file:///c/b"},
        {"http://h/a/b/c/", "../../d/../e", "http://h/a/e"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.Result, CombineUrl(c.Base, c.Reference)) << c.Base << " " << c.Reference;
}

TEST(Addresses, AreTakenApart) {
    EXPECT_EQ("http://h/a/", GetUrlBase("http://h/a/b.css?x=/y"));
    EXPECT_EQ("http://h/", GetUrlBase("http://h"));
    EXPECT_TRUE(IsFullUrl("mailto:a@b"));
    EXPECT_TRUE(IsFullUrl("http://h/a"));
    EXPECT_FALSE(IsFullUrl("a/b?c=http://h"));
    EXPECT_EQ("https", UrlProtocol("HTTPS://h"));
    EXPECT_EQ("http", UrlProtocol("/a"));
    EXPECT_EQ("", UrlProtocol("a/b"));
}

TEST(Addresses, BecomeFileNames) {
    const struct {
        const char* Url;
        const char* Name;
    } cases[] = {
        {"file:///C|/my%20docs/a.html", "C:\\my docs\\a.html"},
        {"file:///home/u/a.html", "\\home\\u\\a.html"},
        {"FILE://host/a", "host\\a"},
        {"a%2541", "a%41"},
        {"%41b%42", "AbB"},
        {"a%zz%41", "a%zzA"},
        {"a%4", "a%4"},
        {"a%C3%A9", "a\u00E9"},
        {"/home/u/a.html", "\\home\\u\\a.html"},
        {"a|b", "a|b"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.Name, UrlToFileName(c.Url)) << c.Url;
    EXPECT_EQ("c:\\w\\a", ServerFileName("/a", "c:\\w"));
    EXPECT_EQ("\\a", ServerFileName("file:///a", "c:\\w"));
    EXPECT_EQ("\\\\h\\a", ServerFileName("//h/a", "c:\\w"));
}

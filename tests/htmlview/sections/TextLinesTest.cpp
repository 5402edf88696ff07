#include "BlockKinds.h"
#include "TestDocument.h"
#include "TokenBuffers.h"

#include <gtest/gtest.h>

namespace {

// Documents of one paragraph, made by hand.
class TextLines : public testing::Test {
protected:
    void Build(const QString& text, int width) {
        Test = std::make_unique<TTestDocument>(width + 20);
        TPropStack styles(Test->Document.Styles);
        TBuildContext context{Test->Document, styles};
        auto body = std::make_unique<TBodyBlock>(context, Test->Document, TAttributeList());
        TBlockCell& content = body->Content();
        Test->Document.AddSection(std::move(body));

        TElement p;
        p.Tag = "p";
        p.Style = Style;
        styles.Open(p);
        auto section = std::make_unique<TSection>(context, true, TUrlTarget());
        TokenObj token;
        for (int i = 0; i < text.size(); ++i)
            token.AddUnicodeChar(text[i].unicode(), i);
        section->AddTokenText(context, token);
        content.AddSection(std::move(section));
        Test->Layout();
    }

    std::shared_ptr<TProperties> Style;
    std::unique_ptr<TTestDocument> Test;
};

} // namespace

TEST_F(TextLines, BreakAtBlanksWithinTheWidth) {
    const struct {
        int Width;
        QStringList Lines;
    } cases[] = {{80, {"The ", "quick ", "brown ", "fox"}},
                 {100, {"The quick ", "brown fox"}},
                 {90, {"The quick ", "brown fox"}},
                 {600, {"The quick brown fox"}}};
    for (const auto& c : cases) {
        Build("The quick brown fox", c.Width);
        EXPECT_EQ(c.Lines, Test->Lines()) << c.Width;
    }
}

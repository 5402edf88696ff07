#include "StringLists.h"
#include "Exceptions.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

TEST(StringLists, TextTakesEveryKindOfLineBreak) {
    struct {
        QString Text;
        QStringList Lines;
    } const cases[] = {
        {"", {}},
        {"a", {"a"}},
        {"a\r\nb\rc\nd\r\n", {"a", "b", "c", "d"}},
        {"\r\n\r\na", {"", "", "a"}},
        {"a\n\r\n", {"a", ""}},
    };
    for (const auto& [text, lines] : cases) {
        TStringList list;
        list.SetText(text);
        EXPECT_EQ(list.ToStringList(), lines) << text.toStdString();
        EXPECT_EQ(list.Text(), lines.isEmpty() ? "" : lines.join("\r\n") + "\r\n");
    }
}

TEST(StringLists, FindsTheFirstOfEqualTextsWhateverHasChanged) {
    TStringList list;
    list.AddStrings({"Straße", "b", "B", "Émile"});
    const auto find = [&](const char* text) { // what is searched once more is looked up
        const int index = list.IndexOf(text);
        EXPECT_EQ(list.IndexOf(text), index);
        return index;
    };
    EXPECT_EQ(find("B"), 1);
    EXPECT_EQ(find("éMILE"), 3);
    EXPECT_EQ(find("strasse"), -1);
    list.BeginUpdate();
    list.Delete(1);
    EXPECT_EQ(find("b"), 1);
    list.Put(1, "c");
    EXPECT_EQ(find("b"), -1);
    list.EndUpdate();
    list.Clear();
    EXPECT_EQ(find("c"), -1);
}

TEST(StringLists, SortedListFindsAndRefusesDuplicates) {
    QObject pear;
    TStringList list;
    list.AddStrings({"pear", "Zoo", "apple", "Émile"});
    list.PutObject(0, &pear);
    list.SetSorted(true);
    EXPECT_EQ(list.ToStringList(), QStringList({"apple", "Émile", "pear", "Zoo"}));
    EXPECT_EQ(list.GetObject(2), &pear);
    EXPECT_EQ(list.IndexOf("PEAR"), 2);
    EXPECT_EQ(list.IndexOf("pea"), -1);
    list.Add("İzmir");
    EXPECT_EQ(list.IndexOf("izmir"), 2); // though it is ordered as another word
    list.Delete(2);

    EXPECT_EQ(list.Add("Pear"), 2);
    EXPECT_EQ(list.Count(), 4);
    list.Duplicates = TDuplicates::Error;
    EXPECT_THROW(list.Add("Pear"), EListError);
    list.Duplicates = TDuplicates::Accept;
    list.Add("Pear");
    EXPECT_EQ(list.Count(), 5);

    // What would break the order is refused, and nothing gets lost.
    const QStringList before = list.ToStringList();
    EXPECT_THROW(list.Insert(0, "x"), EListError);
    EXPECT_THROW(list.Put(0, "x"), EListError);
    EXPECT_EQ(list.ToStringList(), before);
}

TEST(StringLists, KeepsObjectsBesideTheirTexts) {
    QObject mark;
    TStringList list;
    list.AddStrings({"a", "b", "c"});
    list.PutObject(1, &mark);
    list.Insert(0, "x");
    list.Delete(1);
    list.Put(1, "B");
    EXPECT_EQ(list.ToStringList(), QStringList({"x", "B", "c"}));
    EXPECT_EQ(list.GetObject(1), &mark);
    EXPECT_THROW(list.Get(3), EListError);
    EXPECT_THROW(list.Delete(-1), EListError);
}

TEST(StringLists, TellsChangesOnceAfterAnUpdate) {
    int changes = 0;
    TStringList list;
    list.OnChange = [&](QObject*) { ++changes; };
    list.SetText("a\nb\nc");
    EXPECT_EQ(changes, 1);
    list.BeginUpdate();
    list.Add("d");
    list.Clear();
    EXPECT_EQ(changes, 1);
    list.EndUpdate();
    EXPECT_EQ(changes, 2);

    // A handler that raises leaves the list usable.
    list.OnChange = [](QObject*) { throw EAbort(); };
    EXPECT_THROW(list.SetText("x"), EAbort);
    list.OnChange = [&](QObject*) { ++changes; };
    list.Add("y");
    EXPECT_EQ(changes, 3);

    // So does a text that it refuses.
    list.SetSorted(true);
    list.Duplicates = TDuplicates::Error;
    changes = 0;
    EXPECT_THROW(list.SetText("z\nz"), EListError);
    EXPECT_EQ(changes, 1);
}

TEST(StringLists, ValuesByName) {
    TStringList list;
    list.AddStrings({"Name=Joe=Jr", "plain", "=x"});
    EXPECT_EQ(list.Values("name"), "Joe=Jr");
    EXPECT_EQ(list.Names(0), "Name");
    EXPECT_EQ(list.Names(1), "");
    EXPECT_EQ(list.IndexOfName("plain"), -1);
    list.SetValue("NAME", "Ann");
    list.SetValue("Age", "7");
    EXPECT_EQ(list.ToStringList(), QStringList({"NAME=Ann", "plain", "=x", "Age=7"}));
}

TEST(StringLists, FilesAreUtf8WithOrWithoutMark) {
    const QTemporaryDir folder;
    const QString fileName = folder.filePath("list.txt");
    TStringList list;
    list.AddStrings({"♠ Ás", ""});
    list.SaveToFile(folder.path() + "\\list.txt");
    QFile file(fileName);
    ASSERT_TRUE(file.open(QIODevice::ReadWrite));
    const QByteArray content = file.readAll();
    EXPECT_EQ(content, "♠ Ás\r\n\r\n");
    file.seek(0);
    file.write("\xEF\xBB\xBF" + content);
    file.close();

    TStringList read;
    read.LoadFromFile(fileName);
    EXPECT_EQ(read.ToStringList(), list.ToStringList());
    EXPECT_THROW(read.LoadFromFile(folder.filePath("none")), EInOutError);
    EXPECT_EQ(read.Count(), 2);
}

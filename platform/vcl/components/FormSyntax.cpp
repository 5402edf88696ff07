#include "FormSyntax.h"

#include "Exceptions.h"

#include <QLocale>

namespace {

class TFormParser {
public:
    explicit TFormParser(const QString& text) : Text_(text) {}

    TFormObject Parse() {
        if (Identifier() != "object")
            Fail("\"object\" expected");
        TFormObject root = Object();
        if (!Next().isNull())
            Fail("end of text expected");
        return root;
    }

private:
    // After the word "object".
    TFormObject Object() {
        TFormObject object;
        object.Class = Identifier();
        if (Accept(':')) {
            object.Name = object.Class;
            object.Class = Identifier();
        }
        for (QString word = Identifier(); word != "end"; word = Identifier()) {
            if (word == "object")
                object.Children.push_back(Object());
            else
                object.Properties.push_back(Property(word));
        }
        return object;
    }

    TFormProperty Property(const QString& name) {
        Expect('=');
        return {name, Value()};
    }

    TFormValue Value() {
        TFormValue value;
        const QChar first = Next();
        if (first == '\'' || first == '#') {
            value.Kind = TFormValue::TKind::Text;
            value.Text = Text();
        } else if (first == '-' || first == '$' || first.isDigit()) {
            value.Kind = TFormValue::TKind::Number;
            value.Number = Number();
        } else if (Accept('[')) {
            value.Kind = TFormValue::TKind::Set;
            while (!Accept(']')) {
                if (!value.Items.isEmpty())
                    Expect(',');
                value.Items += Identifier();
            }
        } else if (Accept('(')) {
            value.Kind = TFormValue::TKind::Strings;
            while (!Accept(')'))
                value.Items += Text();
        } else if (Accept('<')) {
            value.Kind = TFormValue::TKind::Collection;
            while (!Accept('>'))
                value.Collection.push_back(Item());
        } else if (Accept('{')) {
            value.Kind = TFormValue::TKind::Bytes;
            value.Bytes = Bytes();
        } else {
            value.Text = Identifier();
        }
        return value;
    }

    std::vector<TFormProperty> Item() {
        if (Identifier() != "item")
            Fail("\"item\" expected");
        std::vector<TFormProperty> properties;
        for (QString word = Identifier(); word != "end"; word = Identifier())
            properties.push_back(Property(word));
        return properties;
    }

    // Quoted pieces and character codes that follow each other without a gap: 'It''s'#13#10'on'
    QString Text() {
        const qsizetype start = Skip();
        QString text;
        while (Peek() == '\'' || Peek() == '#') {
            if (Peek() == '#') {
                ++Position_;
                text += QChar(ushort(TakeWhile([](QChar c) { return c.isDigit(); }).toUInt()));
                continue;
            }
            const qsizetype end = Text_.indexOf('\'', Position_ + 1);
            if (end < 0 || Text_.mid(Position_, end - Position_).contains('\n'))
                Fail("unfinished text");
            text += Text_.mid(Position_ + 1, end - Position_ - 1);
            Position_ = end + 1;
            if (Peek() == '\'')
                text += '\''; // a doubled quote goes on with the same text
        }
        if (Position_ == start)
            Fail("text expected");
        return text;
    }

    double Number() {
        Skip();
        const QString word =
            TakeWhile([](QChar c) { return c.isLetterOrNumber() || QString("$+-.").contains(c); });
        bool valid = false;
        const double number =
            word.startsWith('$') ? double(word.mid(1).toULongLong(&valid, 16)) : word.toDouble(&valid);
        if (!valid)
            Fail("number expected");
        return number;
    }

    QByteArray Bytes() {
        const qsizetype end = Text_.indexOf('}', Position_);
        const QString digits = Text_.mid(Position_, end - Position_).simplified().remove(' ');
        const QByteArray bytes = QByteArray::fromHex(digits.toLatin1());
        if (end < 0 || bytes.size() * 2 != digits.size())
            Fail("bytes expected");
        Position_ = end + 1;
        return bytes;
    }

    QString Identifier() {
        Skip();
        const QString word = TakeWhile([](QChar c) { return c.isLetterOrNumber() || c == '_' || c == '.'; });
        if (word.isEmpty())
            Fail("name expected");
        return word;
    }

    template <class TPredicate>
    QString TakeWhile(TPredicate belongs) {
        const qsizetype start = Position_;
        while (Position_ < Text_.size() && belongs(Text_[Position_]))
            ++Position_;
        return Text_.mid(start, Position_ - start);
    }

    qsizetype Skip() {
        TakeWhile([](QChar c) { return c.isSpace(); });
        return Position_;
    }

    // Null at the end of the text.
    QChar Peek() const { return Position_ < Text_.size() ? Text_[Position_] : QChar(); }
    QChar Next() {
        Skip();
        return Peek();
    }

    bool Accept(QChar sign) {
        if (Next() != sign)
            return false;
        ++Position_;
        return true;
    }

    void Expect(QChar sign) {
        if (!Accept(sign))
            Fail(QStringLiteral("\"%1\" expected").arg(sign));
    }

    [[noreturn]] void Fail(const QString& reason) const {
        const qsizetype line = Text_.left(Position_).count('\n') + 1;
        throw EReadError(QStringLiteral("Error in line %1 of a form: %2").arg(line).arg(reason));
    }

    const QString Text_;
    qsizetype Position_ = 0;
};

} // namespace

TFormObject ParseFormText(const QString& text) {
    return TFormParser(text).Parse();
}

namespace {

QString PrintText(const QString& text) {
    if (text.isEmpty())
        return "''";
    QString printed;
    bool quoted = false;
    for (const QChar character : text) {
        const bool printable = character >= ' ';
        if (printable != quoted)
            printed += '\'';
        quoted = printable;
        if (!printable)
            printed += '#' + QString::number(character.unicode());
        else if (character == '\'')
            printed += "\'\'";
        else
            printed += character;
    }
    return quoted ? printed + '\'' : printed;
}

QString PrintNumber(double number) {
    const auto whole = qint64(number);
    return double(whole) == number ? QString::number(whole)
                                   : QString::number(number, 'g', QLocale::FloatingPointShortest);
}

QString PrintProperties(const std::vector<TFormProperty>& properties, const QString& indent);

// The further lines of a value are indented by more than `indent`.
QString PrintValue(const TFormValue& value, const QString& indent) {
    switch (value.Kind) {
    case TFormValue::TKind::Number:
        return PrintNumber(value.Number);
    case TFormValue::TKind::Text:
        return PrintText(value.Text);
    case TFormValue::TKind::Name:
        return value.Text;
    case TFormValue::TKind::Set:
        return '[' + value.Items.join(", ") + ']';
    case TFormValue::TKind::Strings: {
        QString lines;
        for (const QString& item : value.Items)
            lines += '\n' + indent + "  " + PrintText(item);
        return '(' + lines + ')';
    }
    case TFormValue::TKind::Collection: {
        QString items;
        for (const std::vector<TFormProperty>& item : value.Collection)
            items += '\n' + indent + "  item\n" + PrintProperties(item, indent + "    ") + indent + "  end";
        return '<' + items + '>';
    }
    case TFormValue::TKind::Bytes:
        return '{' + value.Bytes.toHex() + '}';
    }
    return {};
}

QString PrintProperties(const std::vector<TFormProperty>& properties, const QString& indent) {
    QString text;
    for (const auto& [name, value] : properties)
        text += indent + name + " = " + PrintValue(value, indent) + '\n';
    return text;
}

QString PrintObject(const TFormObject& object, const QString& indent) {
    QString text =
        indent + "object " + (object.Name.isEmpty() ? "" : object.Name + ": ") + object.Class + '\n';
    text += PrintProperties(object.Properties, indent + "  ");
    for (const TFormObject& child : object.Children)
        text += PrintObject(child, indent + "  ");
    return text + indent + "end\n";
}

} // namespace

QString PrintFormText(const TFormObject& object) {
    return PrintObject(object, {});
}

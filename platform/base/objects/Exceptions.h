#pragma once

#include "ResourceStrings.h"

#include <QString>

#include <exception>

// The base of all errors of the program. Its message is what the user reads.
class Exception : public std::exception {
public:
    explicit Exception(QString message) : Message_(std::move(message)), Utf8_(Message_.toUtf8()) {}

    const QString& Message() const { return Message_; }
    const char* what() const noexcept override { return Utf8_.constData(); }

private:
    QString Message_;
    QByteArray Utf8_;
};

// Ends what is being done without a word to the user.
class EAbort : public Exception {
public:
    EAbort() : Exception(QStringLiteral("Operation aborted")) {}
};

class EConvertError : public Exception {
public:
    using Exception::Exception;
};

class EVariantError : public Exception {
public:
    using Exception::Exception;
};

class EStreamError : public Exception {
public:
    using Exception::Exception;
};

class EReadError : public EStreamError {
public:
    EReadError() : EStreamError(ResolveResourceString(QStringLiteral("Stream read error"))) {}
    using EStreamError::EStreamError;
};

class EWriteError : public EStreamError {
public:
    EWriteError() : EStreamError(ResolveResourceString(QStringLiteral("Stream write error"))) {}
    using EStreamError::EStreamError;
};

class EListError : public Exception {
public:
    explicit EListError(int index) : Exception(QStringLiteral("List index out of bounds (%1)").arg(index)) {}
    using Exception::Exception;
};

class EComponentError : public Exception {
public:
    using Exception::Exception;
};

class EInvalidOperation : public Exception {
public:
    using Exception::Exception;
};

class EInOutError : public Exception {
public:
    using Exception::Exception;
};

class EInvalidGraphic : public Exception {
public:
    using Exception::Exception;
};

class EInvalidGraphicOperation : public Exception {
public:
    using Exception::Exception;
};

class EOutOfResources : public Exception {
public:
    using Exception::Exception;
};

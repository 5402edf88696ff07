#pragma once

#include "TestDocument.h"

// A document as one line: "p(text) ul(li(a) li(b)) table(tr(td(c) td(d)))".
std::string Outline(TSectionList& document);

// A text's runs with how they look: "b:1 bi:2 i:3", with u and s for lines, and @ for a link.
std::string Runs(const TSection& text);

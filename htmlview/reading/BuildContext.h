#pragma once

class TPropStack;
class TSectionList;
class ThtmlForm;

// What a section needs to know of the parse that fills it.
struct TBuildContext {
    TSectionList& Document;
    TPropStack& Styles;   // the innermost open element is its top
    bool NoBreak = false; // lines may not break in what is added now
    // new controls join it; null: the first control outside of all forms makes one
    ThtmlForm* CurrentForm = nullptr;
};

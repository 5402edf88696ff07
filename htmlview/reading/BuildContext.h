#pragma once

class TPropStack;
class TSectionList;
class ThtmlForm;

// What a section needs to know of the parse that fills it.
struct TBuildContext {
    TSectionList& Document;
    TPropStack& Styles;               // the innermost open element is its top
    bool NoBreak = false;             // lines may not break in what is added now
    ThtmlForm* CurrentForm = nullptr; // new controls join it; outside of all forms, the first one makes it
};

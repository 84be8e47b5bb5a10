#pragma once

#include <string>

class YControl;
class YString;
class YXMLItem;

// Faults of help texts: markup that throws, and tags that are unknown, left open or closed out of turn. Each
// function answers one line for each faulty text, so nothing when all is well.

std::string FindHelpFaults(
    YControl& control); // with its caption's buttons and all it holds; on the GUI thread
std::string FindHelpFaults(const YXMLItem& record); // of CollectHelp
std::string FindHelpFaults(const YString& markup);

// The value controls of the window whose F1 tells how their kind is used, but not what they do. One line
// each.
std::string FindUnexplainedControls(YControl& control); // on the GUI thread

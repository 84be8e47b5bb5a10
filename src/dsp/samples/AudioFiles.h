#pragma once

class YSampleBuffer;
class YStream;
class YString;

// Sample files of all kinds. Each function empties the buffer before it fills it, and throws what keeps it
// from reading the file.

// Goes by the name's extension; without a known one it tries all readers. Refuses a file without samples.
void LoadAudioFile(YSampleBuffer& buffer, const YString& path);

void LoadWAVFile(YSampleBuffer& buffer, const YString& path);
void LoadAIFFFile(YSampleBuffer& buffer, const YString& path);
void LoadYAFFile(YSampleBuffer& buffer, const YString& path); // the system's own format
void LoadFLACFile(YSampleBuffer& buffer, const YString& path);
void LoadMPEGFile(YSampleBuffer& buffer, const YString& path); // Layers I to III

// From the stream's position on.
void LoadWAV(YSampleBuffer& buffer, YStream& stream);
void LoadAIFF(YSampleBuffer& buffer, YStream& stream);
void LoadYAF(YSampleBuffer& buffer, YStream& stream);
void LoadFLAC(YSampleBuffer& buffer, YStream& stream);
void LoadMPEG(YSampleBuffer& buffer, YStream& stream);

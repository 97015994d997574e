#!/bin/bash
# Makes assets/audio/*.ogg from nothing but sine, string and noise. Takes about a minute.
set -euo pipefail
out=$(cd "$(dirname "$0")/../.." && pwd)/assets/audio
tmp=$(mktemp -d)
trap 'rm -rf "$tmp"' EXIT
mkdir -p "$out"
cd "$tmp"
sox() { command sox -R "$@"; }  # the same noise every time
count=0
events=()

calc() { awk "BEGIN { printf \"%.5f\", $1 }"; }
hertz() { calc "440 * 2 ^ (($1 - 69) / 12)"; }

# at <file> <seconds> <volume>: puts a sound into the running score
at() {
  count=$((count + 1))
  sox "$1" "e$count.wav" pad "$2"
  events+=(-v "$3" "e$count.wav")
}

# play <file> [effects]: mixes the score down and clears it
play() {
  local file=$1
  shift
  # a second, silent input lets one event be mixed as well
  sox -m "${events[@]}" -v 0 quiet.wav -b 24 "$file" "$@"
  events=()
  rm -f e[0-9]*.wav
}

# finish <name> <peak dB> [effects]: ends on silence, at an agreed level
finish() {
  local name=$1 peak=$2
  shift 2
  sox "$name.wav" -C 4 -r 44100 "$out/$name.ogg" "$@" norm "$peak"
}

# bar <file> <midi> <seconds>: a struck wooden bar, its fourth harmonic gone early
bar() {
  local f
  f=$(hertz "$2")
  sox -r 44100 -b 24 -n low.wav synth "$3" sine "$f" fade l 0.002 "$3" "$(calc "$3 * 0.97")" vol 0.7
  sox -r 44100 -b 24 -n high.wav synth "$(calc "$3 * 0.3")" sine "$(calc "$f * 3.98")" fade l 0.001 0 "$(calc "$3 * 0.29")" vol 0.16
  sox -m -v 1 low.wav -v 1 high.wav "$1"
}

# hiss <file> <seconds> <low Hz> <high Hz> <rise> <fall>: paper in motion
hiss() {
  sox -r 44100 -b 24 -n "$1" synth "$2" pinknoise highpass "$3" highpass "$3" lowpass "$4" lowpass "$4" fade h "$5" "$2" "$6" vol 3
}

# thump <file> <Hz> <seconds>: felt and wood under a card
thump() { sox -r 44100 -b 24 -n "$1" synth "$3" sine "$2" fade l 0.001 "$3" "$(calc "$3 * 0.96")" vol 0.7; }

sox -r 44100 -b 24 -n quiet.wav trim 0 0.05

# --- cards and controls

thump tap.wav 1250 0.09; thump body.wav 620 0.11; hiss tick.wav 0.012 1500 5000 0.0005 0.011
at tap.wav 0 0.5; at body.wav 0 0.5; at tick.wav 0 0.3
play click.wav; finish click -6

hiss a.wav 0.13 900 3200 0.05 0.07; hiss b.wav 0.11 2200 7500 0.04 0.06; thump c.wav 150 0.07; hiss d.wav 0.03 700 3000 0.001 0.028
at a.wav 0 0.6; at b.wav 0.035 0.45; at c.wav 0.125 0.35; at d.wav 0.125 0.5
play deal.wav; finish deal -8

hiss a.wav 0.05 400 2600 0.001 0.048; thump b.wav 120 0.11; hiss c.wav 0.05 1500 5000 0.02 0.028
at c.wav 0 0.2; at a.wav 0.03 0.8; at b.wav 0.03 0.6
play card_down.wav; finish card_down -4

hiss a.wav 0.09 1300 5200 0.05 0.035; hiss b.wav 0.02 1800 8000 0.0005 0.019; hiss c.wav 0.06 500 2600 0.001 0.057
at a.wav 0 0.5; at b.wav 0.08 0.9; at c.wav 0.085 0.6
play card_flip.wav; finish card_flip -8

# two packets riffled together: the cards fall faster and faster; then they are pushed square
for i in 1 2 3 4; do hiss "r$i.wav" 0.028 $((600 + i * 170)) $((3200 + i * 600)) 0.001 0.026; done
time=0
for i in $(seq 0 43); do
  at "r$((i * 7 % 4 + 1)).wav" "$time" "$(calc "0.35 + 0.3 * sin(3.14 * $i / 43)")"
  time=$(calc "$time + 0.0165 + 0.014 * (1 - $i / 43) ^ 2 + 0.003 * sin($i * 2.4)")
done
hiss a.wav 0.3 700 3600 0.13 0.15; hiss b.wav 0.05 400 2400 0.001 0.048; thump c.wav 130 0.1
at a.wav "$(calc "$time + 0.05")" 0.42; at b.wav "$(calc "$time + 0.32")" 0.7; at c.wav "$(calc "$time + 0.32")" 0.4
play shuffle.wav; finish shuffle -7

# one card lifted out of the fan
hiss a.wav 0.045 1800 6500 0.015 0.028; thump b.wav 330 0.05
at a.wav 0 0.6; at b.wav 0.01 0.3
play pick.wav; finish pick -8

# --- money and messages

# ring <file> <Hz> <seconds>: thin metal, whose partials are in no simple ratio
ring() {
  sox -r 44100 -b 24 -n "$1" synth "$3" sine "$2" sine "$(calc "$2 * 1.506")" sine "$(calc "$2 * 2.37")" sine "$(calc "$2 * 3.11")" \
    remix 1v0.4,2v0.3,3v0.16,4v0.07 fade l 0.001 "$3" "$(calc "$3 * 0.97")"
}
ring a.wav 2050 0.42; ring b.wav 2330 0.4; ring c.wav 1840 0.5; hiss d.wav 0.02 2500 7000 0.0005 0.019
at a.wav 0 0.6; at d.wav 0 0.3; at b.wav 0.07 0.5; at d.wav 0.07 0.25; at c.wav 0.155 0.5; at d.wav 0.155 0.2
play coin.wav lowpass 7000; finish coin -11 reverb 18 60 30

bar a.wav 76 0.45; bar b.wav 81 0.7
at a.wav 0 0.5; at b.wav 0.09 0.5
play toast.wav; finish toast -11 reverb 22 60 40

bar a.wav 72 0.6; bar b.wav 79 1.1; bar c.wav 67 0.9
at a.wav 0 0.5; at c.wav 0 0.25; at b.wav 0.15 0.55
play turn.wav; finish turn -8 reverb 26 60 50

# the hand has come together
bar a.wav 72 0.5; bar b.wav 76 0.5; bar c.wav 79 0.9; ring d.wav 3136 0.5
at a.wav 0 0.4; at b.wav 0.075 0.4; at c.wav 0.15 0.5; at d.wav 0.15 0.06
play good.wav; finish good -10 reverb 28 60 50

# chips falling on chips
for i in 1 2 3; do thump "c$i.wav" $((1500 + i * 260)) 0.035; hiss "h$i.wav" 0.014 3000 8000 0.0005 0.013; done
time=0
for i in 1 3 2 1 2; do
  at "c$i.wav" "$time" 0.5; at "h$i.wav" "$time" 0.5
  time=$(calc "$time + 0.055 + 0.012 * ($i % 2)")
done
play chips.wav pad 0 0.3; finish chips -6 reverb 12 60 20

# a wooden clock, two strokes and two again
thump a.wav 1320 0.2; thump b.wav 990 0.24; thump c.wav 240 0.09; hiss d.wav 0.01 1500 6000 0.0005 0.009
for k in 0 0.5; do
  at a.wav "$k" 0.6; at c.wav "$k" 0.4; at d.wav "$k" 0.4
  at b.wav "$(calc "$k + 0.25")" 0.6; at c.wav "$(calc "$k + 0.25")" 0.4; at d.wav "$(calc "$k + 0.25")" 0.3
done
play warn.wav pad 0 0.3; finish warn -3 reverb 12 60 20

# a leather tongue over the pegs of a wheel
thump a.wav 1900 0.03; thump b.wav 420 0.05; hiss c.wav 0.012 1500 7000 0.0005 0.011
at a.wav 0 0.5; at b.wav 0 0.5; at c.wav 0 0.6
play tick.wav; finish tick -12

time=0
for note in 60 64 67 72 76 79 84; do
  bar "n$note.wav" "$note" 1.3
  at "n$note.wav" "$time" 0.4
  time=$(calc "$time + 0.085")
done
for note in 72 76 79 84; do at "n$note.wav" 0.78 0.3; done
ring a.wav 2637 0.9; at a.wav 0.78 0.1
play win.wav; finish win -7 reverb 34 55 70

time=0
for note in 67 63 60 55; do
  bar "n$note.wav" "$note" 1.1
  at "n$note.wav" "$time" 0.45
  time=$(calc "$time + 0.19")
done
play lose.wav lowpass 2200; finish lose -9 reverb 34 55 70

# --- music: the last bar's echo falls into the first, so it loops without a seam

keys() { # electric piano: soft bell over a round tone
  [ -f "k$1.wav" ] && return
  local f
  f=$(hertz "$1")
  sox -r 44100 -b 24 -n "k$1.wav" synth 7 sine "$f" sine "$(calc "$f * 2")" sine "$(calc "$f * 3.01")" sine "$(calc "$f * 7.02")" \
    remix 1v0.62,2v0.16,3v0.04,4v0.006 fade l 0.012 14 13.9 trim 0 3.3 fade h 0 3.3 0.9 tremolo 4.6 18
}
string() { # nylon string
  [ -f "s$1.wav" ] && return
  sox -r 44100 -b 24 -n "s$1.wav" synth 2.2 pluck "$(hertz "$1")" vol 0.6 highpass 110 lowpass 1300 lowpass 2600 fade t 0.003 2.2 1.6
}
bass() {
  [ -f "b$1.wav" ] && return
  local f
  f=$(hertz "$1")
  sox -r 44100 -b 24 -n "b$1.wav" synth 1.5 sine "$f" sine "$(calc "$f * 2")" sine "$(calc "$f * 3")" remix 1v0.5,2v0.3,3v0.12 fade t 0.02 1.5 1.2
}
hiss brush.wav 0.16 2600 8000 0.03 0.12
hiss tick.wav 0.07 5000 11000 0.002 0.066

swing() { calc "$beat * (int($1) + ($1 - int($1)) * 1.26)"; }

# song <name> <seconds a beat> <brushes>: plays the score
song() {
  local beat=$2 brushes=$3 number=0 index=0 bars=() line low chord tune first second roll note step k file length
  for line in "${score[@]}"; do
    IFS='|' read -r low chord tune <<<"$line"
    read -r first second <<<"$low"
    bass "$first"; bass "$second"
    at "b$first.wav" 0 0.34
    at "b$first.wav" "$(swing 1.5)" 0.2
    at "b$second.wav" "$(swing 2)" 0.29
    roll=0
    for note in $chord; do
      keys "$note"
      at "k$note.wav" "$roll" 0.12
      at "k$note.wav" "$(calc "$(swing 2.5) + $roll")" 0.07
      roll=$(calc "$roll + 0.016")
    done
    for step in $tune; do
      string "${step#*:}"
      at "s${step#*:}.wav" "$(calc "$(swing "${step%:*}") + 0.006 * (($number * 7) % 3)")" 0.8
    done
    for k in 0 1 2 3; do at brush.wav "$(swing "$k")" "$(calc "$brushes * (0.035 + 0.03 * ($k % 2))")"; done
    for k in 1.5 3.5; do at tick.wav "$(swing "$k")" "$(calc "$brushes * 0.035")"; done
    play "bar$number.wav"
    bars+=("bar$number.wav")
    number=$((number + 1))
  done
  for file in "${bars[@]}"; do
    at "$file" "$(calc "$index * 4 * $beat")" 1
    index=$((index + 1))
  done
  length=$(calc "$number * 4 * $beat")
  play dry.wav
  sox dry.wav -c 2 whole.wav gain -6 lowpass 6500 pad 0 4 reverb 34 50 80 100 12
  sox whole.wav head.wav trim 0 "$length"
  sox whole.wav tail.wav trim "$length"
  sox -m -v 1 head.wav -v 1 tail.wav loop.wav
  # SDL_mixer, made to change the rate, loses the last bit, and with it the seam
  sox loop.wav -C 0 -r 44100 "$out/$1.ogg" norm -14
}

# bass notes | chord | melody as beat:note, the half beat swung
score=(
  "36 43|64 67 71 74|0:79 1.5:76 2:74"      "33 40|60 64 67 71|0.5:72 1:74 2.5:76"   "38 45|60 64 65 69|0:77 1.5:76 2:72"   "43 38|59 64 65 69|1:71 1.5:69 3:67"
  "40 47|62 64 67 71|0:71 1:74 2.5:79"      "33 40|61 64 67 71|0:78 1.5:76 2.5:73"   "38 45|60 64 65 69|0:74 1:77 2:81"     "43 41|60 62 65 69|0:79 1.5:77 2.5:74"
  "41 48|60 64 67 69|0:76 2:72"             "41 44|60 62 65 68|0:74 1.5:72 2.5:68"   "40 47|62 64 67 71|0:67 1:71 2:74"     "33 37|61 65 67 71|0:73 1.5:71 2.5:69"
  "38 45|60 64 65 69|0:65 1:69 1.5:72 2:76" "43 38|59 64 65 69|0:74 2.5:71"          "36 43|62 64 67 71|0:72 1.5:67 2:64"   "36 46|62 64 67 70|2:70 2.5:72 3:74"
  "41 48|60 64 67 69|0:76 1.5:79 2:81"      "46 41|62 65 68 72|0:80 1.5:77 2.5:74"   "36 43|62 64 67 71|0:79 1:76 2.5:74"   "33 40|61 64 67 70|0:73 1.5:76 2:79"
  "38 45|60 64 65 69|0:77 1.5:74 2:72"      "43 38|59 64 65 69|0:71 1:74 2.5:76"     "36 33|62 64 67 71|0:74 2:67"          "38 43|60 65 69 71|1.5:67 2:69 2.5:71"
)
song music 0.78 1

# the table's: slower and sparser, nothing that asks for attention while somebody thinks
score=(
  "45 40|60 64 67 71|0:76 2:71"  "45 40|59 62 66 69|1:74"        "41 48|60 64 67 69|0:72 2.5:76" "41 48|57 60 64 67|1:79"
  "38 45|60 64 65 69|0:77 2:72"  "38 45|57 60 64 65|1.5:69"      "43 38|59 62 65 69|0:74 2:71"   "43 38|57 60 62 67|1:67"
  "36 43|59 62 64 67|0:71 2:76"  "36 43|60 64 67 74|1.5:79"      "41 36|60 64 67 69|0:81 2.5:76" "41 36|57 60 64 71|1:72"
  "38 45|60 64 65 69|0:74 2:77"  "40 47|59 62 67 71|1:79 2.5:74" "41 48|60 64 67 69|0:76 2:72"   "40 44|59 62 64 68|1:71 2.5:68"
  # a second part, so that two minutes pass before anything comes back
  "36 43|59 62 64 67|0:76 2:74"  "40 47|59 62 67 71|1:71"        "41 48|57 60 64 67|0:72 2:69"   "41 48|60 64 67 69|1.5:76"
  "38 45|57 60 64 65|0:77 2.5:74" "43 38|59 62 65 69|1:71"       "36 43|59 62 64 67|0:67 2:72"   "36 43|60 62 64 67|1.5:74"
  "45 40|59 60 64 67|0:76 2:79"  "40 47|59 62 64 67|1:74"        "41 48|57 60 64 67|0:72 2:76"   "36 43|59 62 64 67|1.5:79"
  "38 45|60 64 65 69|0:81 2:77"  "43 38|59 64 65 69|1:74 2.5:71" "40 44|56 59 62 64|0:71 2:68"   "40 44|59 62 64 68|1.5:71"
)
song music_table 1.02 0.35

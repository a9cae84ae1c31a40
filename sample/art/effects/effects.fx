# Effects of windows and battles. They move pictures of ql_resource/effect/image/; particles lie in effect/.
# Each name may stand for several colours.

# ---- Something waits to be touched: these go round.
effect glow-{gold=#ffd257,green=#6fe08c,blue=#68b6ff,red=#ff7a6b,violet=#c08cff}.effect loop
  sprite glow.png size=1.3 color=$1 add
    size 0:1.1 0.8:1.5 1.6:1.1
    light 0:90 0.8:200 1.6:90
effect square-{gold=#ffd257,green=#6fe08c,blue=#68b6ff,orange=#ff9a3c,violet=#c08cff}.effect loop
  sprite square.png color=$1 add
    light 0:110 0.6:255 1.2:110
    size 0:0.96 0.6:1 1.2:0.96
  sprite twinkle.png at=40,40 color=$1 add
    size 0:0 0.2:0.7 0.5:0 1.2:0
    turn 0:0 0.5:90 1.2:90
  sprite twinkle.png at=-40,-36 color=$1 add
    size 0:0 0.6:0 0.8:0.7 1.1:0 1.2:0
effect circle-{gold=#ffd257,green=#6fe08c,blue=#68b6ff,red=#ff7a6b}.effect loop
  sprite circle.png color=$1 add
    light 0:120 0.5:255 1:120
  sprite circle.png color=$1 add
    size 0:1 1:1.4/out
    light 0:160 1:0
effect rays-{gold=#ffd257,blue=#68b6ff,violet=#c08cff,green=#6fe08c}.effect 8 loop
  sprite rays.png color=$1 size=2 add light=130
    turn 0:0 8:180/line
  sprite glow.png color=$1 size=3 add light=120
effect twinkle.effect loop
  sprite twinkle.png at=-26,18 add
    size 0:0 0.3:0.8 0.6:0 2.4:0
  sprite twinkle.png at=22,-10 add
    size 0:0 0.8:0 1.1:0.6 1.4:0 2.4:0
  sprite twinkle.png at=6,28 add
    size 0:0 1.6:0 1.9:0.7 2.2:0 2.4:0

# ---- Signs that point at something
effect finger.effect loop
  sprite ring.png at=-6,30 add
    size 0:0.2 0.4:0.2 0.9:0.9/out 1:0.9
    light 0:0 0.38:0 0.42:255 0.9:0 1:0
  sprite finger.png at=20,-24
    at 0:26,-34 0.4:14,-16 0.6:14,-16 1:26,-34
effect arrow-down.effect loop
  sprite arrow.png
    at 0:0,12 0.35:0,-4 0.7:0,12
effect arrow-{left=-1,right=1}.effect loop
  sprite sidearrow.png size=$1,1
    at 0:0,0 0.4:8,0 0.8:0,0
    light 0:150 0.4:255 0.8:150
effect next-line.effect loop
  sprite arrow.png size=0.7
    at 0:0,6 0.35:0,-6 0.7:0,6
    light 0:255 0.35:170 0.7:255
effect mark.effect loop
  sprite mark.png
    at 0:0,0 0.15:0,10/out 0.3:0,0/in 0.42:0,4 0.54:0,0 1.4:0,0
effect busy.effect 2 loop
  sprite wheel.png
    turn 0:0 2:360/line

# ---- Something has happened
effect burst-{gold=#ffd257,blue=#68b6ff,green=#6fe08c,violet=#c08cff,red=#ff7a6b}.effect
  sprite glow.png color=$1 add
    size 0:0.3 0.12:2.2/out 0.7:2.6
    light 0:255 0.2:220 0.7:0
  sprite ring.png color=$1 add
    size 0:0.2 0.55:1.5/out 0.7:1.5
    light 0:255 0.3:200 0.6:0 0.7:0
  sprite rays.png color=$1 add
    size 0:0.3 0.5:1.1/out 0.7:1.1
    turn 0:0 0.7:30
    light 0:200 0.7:0
effect star-lands.effect
  sprite star.png
    size 0:3 0.22:0.9/in 0.34:1.15 0.46:1
    light 0:0 0.15:255
    turn 0:-90 0.22:0
  sprite ring.png color=#ffe28a add
    size 0:0 0.2:0.2 0.6:1.1/out
    light 0:0 0.2:255 0.6:0 0.8:0
effect stars-1.effect
  sprite star.png at=0,0 size=1.5
    size 0:4.50 0.00:4.50 0.22:1.35/in 0.34:1.72 0.46:1.5
    light 0:0 0.00:0 0.15:255
  sprite ring.png at=0,0 color=#ffe28a add
    size 0:0 0.20:0.2 0.60:1.65/out
    light 0:0 0.19:0 0.20:255 0.60:0
effect stars-2.effect
  sprite star.png at=-56,0 size=1.4
    size 0:4.20 0.00:4.20 0.22:1.26/in 0.34:1.61 0.46:1.4
    light 0:0 0.00:0 0.15:255
  sprite ring.png at=-56,0 color=#ffe28a add
    size 0:0 0.20:0.2 0.60:1.54/out
    light 0:0 0.19:0 0.20:255 0.60:0
  sprite star.png at=56,0 size=1.4
    size 0:4.20 0.30:4.20 0.52:1.26/in 0.64:1.61 0.76:1.4
    light 0:0 0.30:0 0.45:255
  sprite ring.png at=56,0 color=#ffe28a add
    size 0:0 0.50:0.2 0.90:1.54/out
    light 0:0 0.49:0 0.50:255 0.90:0
effect stars-3.effect
  sprite star.png at=-96,-8 size=1.3
    size 0:3.90 0.00:3.90 0.22:1.17/in 0.34:1.49 0.46:1.3
    light 0:0 0.00:0 0.15:255
  sprite ring.png at=-96,-8 color=#ffe28a add
    size 0:0 0.20:0.2 0.60:1.43/out
    light 0:0 0.19:0 0.20:255 0.60:0
  sprite star.png at=96,-8 size=1.3
    size 0:3.90 0.30:3.90 0.52:1.17/in 0.64:1.49 0.76:1.3
    light 0:0 0.30:0 0.45:255
  sprite ring.png at=96,-8 color=#ffe28a add
    size 0:0 0.50:0.2 0.90:1.43/out
    light 0:0 0.49:0 0.50:255 0.90:0
  sprite star.png at=0,14 size=1.7
    size 0:5.10 0.60:5.10 0.82:1.53/in 0.94:1.95 1.06:1.7
    light 0:0 0.60:0 0.75:255
  sprite ring.png at=0,14 color=#ffe28a add
    size 0:0 0.80:0.2 1.20:1.87/out
    light 0:0 0.79:0 0.80:255 1.20:0
effect {levelup,stronger,success,failed,critical,opened}.effect
  sprite banner-sea.png
    size 0:0,1 0.2:1.05,1/out 0.3:1 1.4:1 1.6:1,0/in
    light 0:0 0.1:255
  sprite $1.png at=0,6
    size 0:2.4 0.25:0.95/in 0.35:1 1.4:1 1.6:1.2
    light 0:0 0.12:255 1.4:255 1.6:0
  particles ql_resource/effect/confetti.plist at=0,20
effect victory.effect
  sprite rays.png color=#ffd257 size=3 add
    light 0:0 0.4:170 2.6:170
    turn 0:0 2.6:60/line
  sprite banner.png
    size 0:0,1 0.25:1.08,1/out 0.35:1 2.6:1
  sprite victory.png at=0,8
    size 0:2.6 0.4:0.94/in 0.5:1.03 0.6:1 2.6:1
    light 0:0 0.2:0 0.3:255 2.6:255
  particles ql_resource/effect/confetti.plist at=0,160
effect defeat.effect
  sprite banner-steel.png
    at 0:0,240 0.5:0,0/bounce 2.6:0,0
  sprite defeat.png at=0,6
    light 0:0 0.5:0 0.9:255 2.6:255
effect chest.effect loop
  sprite glow.png size=1.8 color=#ffd257 add
    light 0:120 0.5:220 1:120
  sprite chest.png
    turn 0:0 0.08:-5 0.16:5 0.24:-4 0.32:3 0.4:0 1:0
effect chest-opens.effect
  sprite rays.png color=#ffd257 add
    size 0:0 0.5:0 0.8:1.6/out 1.8:1.6
    turn 0:0 1.8:50/line
    light 0:0 0.5:0 0.7:220 1.5:200 1.8:0
  sprite chest.png
    turn 0:0 0.1:-7 0.2:7 0.3:-7 0.4:7 0.5:0
    light 0:255 0.5:255 0.52:0 1.8:0
  sprite chest-open.png
    size 0:1 0.5:1 0.62:1.18/out 0.8:1 1.8:1
    light 0:0 0.48:0 0.5:255 1.5:255 1.8:0
effect forge.effect
  sprite anvil.png at=0,-24
    light 0:255 1:255 1.15:0
  sprite hammer.png at=24,40
    turn 0:20 0.2:-50/in 0.3:10 0.5:-50/in 0.6:10 0.8:-50/in 1:0
    light 0:255 1:255 1.15:0
  sprite twinkle.png color=#ffd257 add
    size 0:0 0.2:0 0.24:1.6 0.34:0 0.5:0 0.54:1.6 0.64:0 0.8:0 0.84:2.2 1.15:0
effect portal.effect loop
  sprite portal.png
    size 0:0.97,1.02 0.8:1.02,0.98 1.6:0.97,1.02
  sprite glow.png size=1.6 color=#c08cff add
    light 0:100 0.8:200 1.6:100
effect coins.effect
  particles ql_resource/effect/coins.plist
  sprite glow.png color=#ffd257 add
    size 0:0.4 0.2:1.6 0.6:1.8
    light 0:220 0.6:0 1.4:0
effect fireworks.effect 2.4
  particles ql_resource/effect/firework.plist at=-120,60
  particles ql_resource/effect/firework.plist at=130,20
  particles ql_resource/effect/confetti.plist at=0,120
effect awaken.effect
  sprite beam.png color=#9fe8ff add
    size 0:0.2,2 0.5:3,2.4 1.6:3.4,2.4 2:0.2,2.4
    light 0:0 0.4:230 1.6:230 2:0
  sprite ring.png color=#9fe8ff add at=0,-60
    size 0:0.2,0.08 1:2,0.7/out 2:2,0.7
    light 0:255 1:0 2:0
  particles ql_resource/effect/rise.plist at=0,-60

# ---- Names that code asks for
effect ui/ui_jineng_zhujiao_01.effect loop
  sprite circle.png color=#ffd257 add size=0.86
    light 0:120 0.5:255 1:120
effect ui/ui_jinenganniu_0{1=#ffd257,4=#68b6ff}.effect loop
  sprite circle.png color=$1 add size=0.86
    light 0:120 0.5:255 1:120
  sprite circle.png color=$1 add
    size 0:0.86 1:1.2/out
    light 0:160 1:0
effect ui/ui_zhandoukaishi_01.effect
  sprite banner.png
    size 0:0,1 0.2:1.06,1/out 0.3:1 1.2:1 1.4:1,0/in
  sprite fight.png at=0,8
    size 0:3 0.3:0.92/in 0.4:1.05 0.5:1 1.2:1 1.4:2
    light 0:0 0.18:0 0.28:255 1.2:255 1.4:0
# The number that belongs behind the words is drawn by code.
effect ui/public_zhanlitisheng_01.effect class=WidgetFightPowerTipEffect
  sprite glow.png color=#ffd257 add
    size 0:0.5,0.3 0.2:4,0.8 1.6:4,0.8
    light 0:0 0.2:140 1.3:140 1.6:0
  sprite power.png at=-70,0
    at 0:-70,-40 0.25:-70,0/back 1.2:-70,0 1.6:-70,40
    light 0:0 0.2:255 1.2:255 1.6:0
  sprite power.png at=70,0 member=mFighterNumSprite
    at 0:70,-40 0.3:70,0/back 1.2:70,0 1.6:70,40
    light 0:0 0.2:255 1.2:255 1.6:0

# ---- Battles
effect hit.effect
  sprite twinkle.png add
    size 0:0.6 0.08:2/out 0.2:0
    turn 0:20 0.2:50
  sprite ring.png add
    size 0:0.1 0.2:0.6/out
    light 0:220 0.2:0 0.25:0
effect hit-{heavy=#ffb347,magic=#c08cff,ice=#9fe8ff,leaf=#a8e060}.effect
  sprite glow.png color=$1 add
    size 0:0.4 0.1:1.4/out 0.35:1.6
    light 0:255 0.35:0
  sprite twinkle.png color=$1 add
    size 0:0.8 0.1:3/out 0.3:0
  sprite ring.png color=$1 add
    size 0:0.1 0.3:1/out
    light 0:240 0.3:0 0.35:0
effect slash-{white=#ffffff,gold=#ffd257,blue=#68b6ff,red=#ff7a6b}.effect
  sprite slash.png color=$1 add
    turn 0:-60 0.16:50/out
    light 0:255 0.12:255 0.24:0
    size 0:0.8 0.24:1.15
effect heal.effect
  sprite glow.png color=#6fe08c at=0,20 add
    size 0:0.6,1 0.3:1.3,1.8 0.9:1.3,1.8
    light 0:0 0.3:190 0.9:0
  particles ql_resource/effect/heal.plist
effect buff-{up=#ffd257,shield=#68b6ff,rage=#ff7a6b,poison=#a8e060}.effect loop
  sprite aim.png color=$1 add
    size 0:0.5 1:1.05/out
    light 0:255 1:0
  sprite aim.png color=$1 add size=0.8 light=150
effect bubble.effect loop
  sprite shell.png
    size 0:1 0.7:1.04,0.97 1.4:1
    light 0:190 0.7:240 1.4:190
effect dizzy.effect loop
  sprite dizzy.png
    size 0:1 0.35:-1,1 0.7:1
effect frozen.effect
  sprite ice.png
    size 0:1,0 0.15:1.05,1.15/out 0.25:1
effect aim.effect 2 loop
  sprite aim.png color=#ff7a6b add
    size 0:1 0.5:1.12 1:1 1.5:1.12 2:1
effect lead.effect 2 loop
  sprite aim.png color=#6fe08c add
    light 0:150 1:230 2:150
effect aim-above.effect loop
  sprite arrow.png color=#ffb0a0 size=0.8
    at 0:0,10 0.35:0,0 0.7:0,10
effect summon.effect
  sprite aim.png color=#9fe8ff add
    size 0:0.2 0.3:1.6/out 0.8:1.7
    light 0:255 0.5:200 0.8:0
  sprite beam.png color=#9fe8ff at=0,90 add
    size 0:0.2,0.8 0.25:1.6,0.9 0.7:0.1,0.9
    light 0:0 0.2:230 0.7:0
effect boom.effect
  sprite glow.png color=#ff9a3c add
    size 0:0.5 0.12:3/out 0.5:3.4
    light 0:255 0.5:0
  sprite ring.png color=#ffe28a add
    size 0:0.2 0.4:1.8/out
    light 0:255 0.4:0 0.8:0
  particles ql_resource/effect/boom.plist
effect wave.effect
  sprite ring.png color=#68d0ff add
    size 0:0.3,0.12 0.5:3,1/out
    light 0:255 0.5:0 0.8:0
  particles ql_resource/effect/splash.plist
effect dust.effect
  particles ql_resource/effect/dust.plist
effect full.effect
  sprite glow.png color=#ffd257 add
    size 0:0.4 0.3:1.8/out 0.6:1.8
    light 0:255 0.6:0
# What flies
effect fly-{coal=flame.png,note=note.png,shard=shard.png,coin=coin.png,leaf=leaf.png}.effect loop
  sprite glow.png color=#ffd257 add light=150 size=0.7
  sprite $1
    turn 0:0 0.5:360/line
effect fly-orb-{blue=#68b6ff,violet=#c08cff,green=#a8e060}.effect loop
  sprite glow.png color=$1 size=0.9 add
    size 0:0.8 0.2:1 0.4:0.8
  sprite spark.png size=1.2 add
effect fly-arrow.effect loop
  sprite splinter.png size=2,0.7

# ---- Buildings of the lobby: at rest, and under a finger
effect lobby/{journey,lottery,shop,pve,arena,huodong,mail,rank,trade,corps,gate}.effect 4 loop
  sprite building/$1.png
    size 0:1 2:1.012,0.992 4:1
effect lobby/{journey,lottery,shop,pve,arena,huodong,mail,rank,trade,corps,gate}-pressed.effect loop
  sprite glow.png size=2.6 color=#ffe28a add light=150
  sprite building/$1.png size=1.04

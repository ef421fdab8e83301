// Water and lava: what flows. Vertex colours tint it; with a crust it is lava, which glows in between.
//@ cull off
//@ color _BaseColor FFFFFF 1
//@ color _EmissionColor 000000 1
//@ color _FoamColor FFFFFF 1
//@ color _HotColor FFB020 1
//@ color _CrustColor 3A2430 1
//@ vector _FlowDir 1 0 0 0           along x and z, or along the texture
//@ float _Speed 0.4                  metres a second
//@ float _Scale 0.5                  patches to a metre
//@ float _Wave 0.04                  height, metres
//@ float _WaveLen 5                  metres
//@ float _UseUV 0                    1: flows along the texture's coordinates
//@ vector _UVScale 1 1 0 0
//@ float _Pulse 0                    how much the glow breathes
//@ float _CrustAmount 0              0 water, 1 half crust
//@ float _CrustEdge 0.06             width of the bright seam
//@ feature LAVA _CrustAmount
//@ texture _PatchMap noise

vec3 Place(vec3 position)
{
    float way = (position.x + 0.35 * position.z) * 6.2832 / max(_WaveLen, 0.1) - Time.x * 1.3;
    position.y += _Wave * sin(way) * (1.0 - _UseUV);
    return position;
}

#ifdef FRAGMENT

// Two layers at different speeds never show that they repeat.
float Patches(vec2 place, vec2 flow)
{
    float one = texture(_PatchMap, place * 0.125 - flow).r;
    float other = texture(_PatchMap, place.yx * 0.21 - flow.yx * 0.6 + 0.37).r;
    return 0.5 * (one + other);
}

vec4 Shade()
{
    vec3 normal = SeenNormal();
    vec2 spread = abs(normal.y) > 0.5 ? WorldPosition.xz : WorldPosition.xy; // or a front would be all stripes
    vec2 place = _UseUV > 0.5 ? Uv.xy * _UVScale.xy * 4.0 : spread * _Scale;
    vec2 flow = _FlowDir.xy * Time.x * _Speed * 0.125 * (_UseUV > 0.5 ? 1.0 : _Scale);
    float patches = Patches(place, flow);
    float shadow = SunAt(WorldPosition, normal);
#ifdef LAVA
    float edge = 1.0 - 0.32 * _CrustAmount;
    float hot = smoothstep(edge - _CrustEdge, edge + _CrustEdge, patches + 0.28);
    float breath = 1.0 + _Pulse * sin(Time.x * 3.0 + place.x);
    vec3 molten = mix(_HotColor.rgb * vec3(1.0, 0.35, 0.12), _HotColor.rgb, smoothstep(0.35, 0.75, patches)) * 1.15 * breath;
    vec3 crust = _CrustColor.rgb * mix(0.7, 1.1, shadow);
    vec3 color = mix(crust, molten, hot) * VertexColor.rgb * BaseColor.rgb;
#else
    vec3 color = VertexColor.rgb * BaseColor.rgb;
    color *= mix(0.9, 1.08, smoothstep(0.46, 0.5, patches));
    color = mix(color, _FoamColor.rgb, 0.75 * smoothstep(0.585, 0.6, patches));
    color *= SunColor.rgb * mix(vec3(0.74, 0.78, 0.82), vec3(1.0), shadow); // light comes from all sides of water
#endif
    color *= WorldLight();
    return vec4(ThroughAir(color + Emission.rgb, 1.0), 1.0);
}

#endif

// Light in the air: added to what is behind it, faded by its vertex colours, its alpha and by _BaseColor as a whole.
//@ queue 3000
//@ blend add
//@ cull off
//@ color _BaseColor FFFFFF 1
//@ color _EmissionColor 000000 1
//@ texture _BaseMap white

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT
vec4 Shade()
{
    vec4 texel = texture(_BaseMap, Uv.xy);
    vec3 color = texel.rgb * VertexColor.rgb * BaseColor.rgb + Emission.rgb;
    float clear = 1.0 - FogAt(DepthOf(WorldPosition)) * 0.7;
    return vec4(color * (1.0 + 0.5 * _TornikDusk), texel.a * VertexColor.a * BaseColor.a * clear);
}
#endif
